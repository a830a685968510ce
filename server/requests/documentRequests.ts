import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';

/** The plans that a project is built by. It has none yet. */
export const documentRequests = [
  projectRequest('GET /documents', {}, ({ query }) => takePage(query, [])),
  projectRequest('GET /documents/primary', {}, () => ({ document: null })),
];
