import type { RequestDefinition } from '../http/request.ts';

/** The comparison with existing projects, the approval, and the creation of the project. */
export const importApprovalRequests: readonly RequestDefinition[] = [];
