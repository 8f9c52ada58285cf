// The local data as a text that developers can edit: a file beside the enciphered one.
#pragma once

namespace Brastel::PlainLocalData {

// Both answer whether that worked; the log says why not.
bool Write();
bool TakeOver();  // puts what the text says in place of the local data

}
