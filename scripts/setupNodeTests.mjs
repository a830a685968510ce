import { vi } from 'vitest';

// The files of a worker share its process, since a new one for each takes three times as long. Modules begin anew, and what
// the last test of the file before has put in place of others is gone before the first `beforeAll`.
vi.resetModules();
vi.restoreAllMocks();
vi.unstubAllGlobals();
vi.useRealTimers();
