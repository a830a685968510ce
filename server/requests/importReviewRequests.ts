import type { RequestDefinition } from '../http/request.ts';

/** The review of what was read from a PDF, whole or in part, and the PDF itself. */
export const importReviewRequests: readonly RequestDefinition[] = [];
