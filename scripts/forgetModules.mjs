import { vi } from 'vitest';

// The files of a worker share its process, since a new one for each takes three times as long. Modules begin anew.
vi.resetModules();
