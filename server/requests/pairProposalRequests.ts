import type { RequestDefinition } from '../http/request.ts';

/** The pairs of tubes that source documents suggest for a closure. */
export const pairProposalRequests: readonly RequestDefinition[] = [];
