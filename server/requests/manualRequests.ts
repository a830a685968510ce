import type { RequestDefinition } from '../http/request.ts';

/** Cabinets, manholes and closures as network planning creates them. */
export const manualRequests: readonly RequestDefinition[] = [];
