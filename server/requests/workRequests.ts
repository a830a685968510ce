import { projectRequest } from '../http/request.ts';
import { takePage } from '../http/takePage.ts';
import { listWork, type WorkItem, workSummary } from '../views/workView.ts';

/** The work in a project: its objects with their progress, its summary, its place on the map. */
export const workRequests = [
  projectRequest('GET /work', {}, ({ store, project, query }) => {
    const work = listWork(store, project);
    const filtered = sortWork(
      work.filter((item) => matches(item, query)),
      query.get('sort'),
    );
    const { items, total } = takePage(query, filtered);
    return { ...workSummary(store, project, work), objects: items.map(({ object }) => object), total };
  }),

  projectRequest('GET /map', {}, ({ store, project }) => {
    const objects = listWork(store, project).map(({ object }) => object);
    const geocoded = objects.filter((object) => typeof object.latitude === 'number').length;
    return {
      counts: {
        totalObjects: objects.length,
        geocodedObjects: geocoded,
        missingCoordinatesObjects: objects.length - geocoded,
      },
    };
  }),
];

function matches({ object }: WorkItem, query: URLSearchParams): boolean {
  const { label, address, assignee, kind, status } = object;
  const search = query.get('search')?.trim().toLocaleLowerCase() ?? '';
  const wantedAssignee = query.get('assignee');
  return (
    `${label} ${address}`.toLocaleLowerCase().includes(search) &&
    (query.get('kind') ?? kind) === kind &&
    (query.get('status') ?? status) === status &&
    (wantedAssignee === null || wantedAssignee === (assignee?.id ?? 'none')) &&
    (query.get('remaining') !== 'true' || status !== 'COMPLETED')
  );
}

/** By label within each kind, as the list comes, or as asked. */
function sortWork(work: WorkItem[], order: string | null): WorkItem[] {
  if (order === 'progress') {
    return work.sort((a, b) => (b.progress.percent ?? -1) - (a.progress.percent ?? -1));
  }
  if (order !== 'updated') return work;
  return work.sort((a, b) => Date.parse(b.object.updatedAt ?? '') - Date.parse(a.object.updatedAt ?? ''));
}
