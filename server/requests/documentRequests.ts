import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';

/** The plans that a project is built by. So far only those are known that objects were taken from. */
export const documentRequests = [
  projectRequest('GET /documents', {}, ({ project, query }) => {
    const documents = project.objectSources.map(({ region }) => {
      const { documentId, title, documentVersion } = region;
      return [documentId, { id: documentId, title, documentVersion }] as const;
    });
    return takePage(query, new Map(documents).values());
  }),
  projectRequest('GET /documents/primary', {}, () => ({ document: null })),
];
