/*
 * Answers a request for the signal paths through an object, optionally limited to one splice or
 * tube by the query.
 */
import { TraceKind } from '../../src/core/contracts/routeTrace.ts';
import { projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { traceView } from '../views/traceView.ts';

/** The signal paths through an object. */
export const traceRequests = [
  projectRequest('GET /trace/:kind/:objectId', {}, ({ store, project, user, param, query }) => {
    // Searching the options narrows the text to a valid kind, and an unknown kind ends in a 404.
    const kind = found(TraceKind.options.find((option) => option === param('kind')));
    return traceView(
      store,
      project,
      user,
      { kind, id: param('objectId') },
      { assignmentId: query.get('assignmentId'), tubeId: query.get('tubeId') },
    );
  }),
];
