// The interpreter as a program of its own: what `sys.executable` names in an installed client.
int Py_Main(int argc, char** argv);

int main(int argc, char** argv) {
    return Py_Main(argc, argv);
}
