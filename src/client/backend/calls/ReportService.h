// Reports: the calls of ReportCalls.h as functions, as ServiceOperation.h explains.
#pragma once

#include "src/client/backend/calls/ServiceOperation.h"
#include "src/shared/records/calls/ReportCalls.h"

namespace Brastel {

class ReportService : public ReportCalls<ServiceOperation> {};

}
