import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { matchesSearch } from '../http/matchesSearch.ts';
import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';
import { Refusal } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from '../views/describePoint.ts';

/** Finding one object of a kind to refer to. */
export const searchRequests = [
  projectRequest('GET /object-search/:kind', {}, ({ project, query, param }) => {
    const objects = listObjects(project, param('kind'));
    const { items, total } = takePage(
      query,
      objects
        .filter(({ label }) => matchesSearch(query, label))
        .sort((a, b) => naturalCompare(a.label, b.label)),
    );
    return { items, total, selected: objects.find(({ id }) => id === query.get('selectedId')) };
  }),
];

function listObjects(
  project: ProjectRecord,
  kind: string,
): { readonly id: string; readonly label: string }[] {
  if (kind === 'Schacht') {
    return [...project.schachts.values()].map(({ id, number, address }) => ({
      id,
      label: `${number} · ${address}`,
    }));
  }
  const objects = { Kvz: project.kvz, Muffe: project.muffen, Pop: project.pops };
  if (kind !== 'Kvz' && kind !== 'Muffe' && kind !== 'Pop') throw new Refusal(404, 'NOT_FOUND');
  return [...objects[kind].keys()].map((id) => {
    const { label, address } = describePoint(project, { kind, id });
    return { id, label: `${label} · ${address}` };
  });
}
