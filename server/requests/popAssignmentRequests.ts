import type { RequestDefinition } from '../http/request.ts';

/** What is planned at a POP: the splices of its drafts, and what is free on its EVS. */
export const popAssignmentRequests: readonly RequestDefinition[] = [];
