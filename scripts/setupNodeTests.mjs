import { vi } from 'vitest';

// All test files of a worker share its process, since a new process for each takes three times as long. This resets
// the modules and everything that the previous file has mocked, before the first `beforeAll`.
vi.resetModules();
vi.restoreAllMocks();
vi.unstubAllGlobals();
vi.useRealTimers();
