import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';
import { cablesAt } from '../views/cablesAt.ts';
import { cableView } from '../views/cableView.ts';

/** The cables of a project. */
export const cableRequests = [
  projectRequest('GET /cables', {}, ({ store, project, query }) => {
    const objectId = query.get('kvzId') ?? query.get('muffeId');
    const cables = objectId === null ? [...project.cables.values()] : cablesAt(project, objectId);
    const page = takePage(
      query,
      cables.sort((a, b) => naturalCompare(a.lineIdentifier, b.lineIdentifier)),
    );
    return { ...page, items: page.items.map((cable) => cableView(store, project, cable)) };
  }),
];
