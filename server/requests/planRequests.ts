import type { RequestDefinition } from '../http/request.ts';

/** The splice plans of closures and POPs: revisions, drafts, validation and approval. */
export const planRequests: readonly RequestDefinition[] = [];
