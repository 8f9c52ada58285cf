namespace Brastel {}
