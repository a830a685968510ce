import type { RequestDefinition } from '../http/request.ts';

/** Another run for a cable: prepared with a draft of each affected plan, then applied as a whole. */
export const technicalChangeRequests: readonly RequestDefinition[] = [];
