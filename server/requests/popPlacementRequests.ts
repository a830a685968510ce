import type { RequestDefinition } from '../http/request.ts';

/** Which splice units of a POP can take tubes, and where they would go. */
export const popPlacementRequests: readonly RequestDefinition[] = [];
