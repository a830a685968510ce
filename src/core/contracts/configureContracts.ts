import { z } from 'zod';

// Compiling contracts to code takes more time at startup than it saves, and a page's Content Security Policy may
// forbid generated code. This setting must run before any contract is created.
z.config({ jitless: true });
