import { SEARCHED_KINDS } from '../../src/core/contracts/objectSearch.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { matchesSearch } from '../http/matchesSearch.ts';
import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';
import { Refusal } from '../Refusal.ts';
import { listObjects } from '../views/listObjects.ts';

/** Finding one object of a kind to refer to. */
export const searchRequests = [
  projectRequest('GET /object-search/:kind', {}, ({ project, query, param }) => {
    const kind = SEARCHED_KINDS.find((known) => known === param('kind'));
    if (kind === undefined) throw new Refusal(404, 'NOT_FOUND');
    const objects = listObjects(project, kind);
    const { items, total } = takePage(
      query,
      objects
        .filter(({ label }) => matchesSearch(query, label))
        .sort((a, b) => naturalCompare(a.label, b.label)),
    );
    return {
      items: items.map(({ id, label }) => ({ id, label })),
      total,
      selected: objects.find(({ id }) => id === query.get('selectedId')),
    };
  }),
];
