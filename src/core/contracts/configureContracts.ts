import { z } from 'zod';

// Compiling a contract costs more at the start than it ever saves, and a page's policy may forbid generated code.
// This has to run before any contract is made.
z.config({ jitless: true });
