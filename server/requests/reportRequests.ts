import type { RequestDefinition } from '../http/request.ts';

/** What people have found to be wrong, and what became of it. */
export const reportRequests: readonly RequestDefinition[] = [];
