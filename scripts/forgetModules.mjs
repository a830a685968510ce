import { vi } from 'vitest';

// The test files of a worker share its process, which halves their time, but not what a module of the last one remembers.
vi.resetModules();
