import type { RequestDefinition } from '../http/request.ts';

/** What there is to plan at a closure or POP, and the saving and approval of it in one step each. */
export const workspaceRequests: readonly RequestDefinition[] = [];
