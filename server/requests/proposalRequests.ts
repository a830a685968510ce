import type { RequestDefinition } from '../http/request.ts';

/** What the source documents suggest for a draft. */
export const proposalRequests: readonly RequestDefinition[] = [];
