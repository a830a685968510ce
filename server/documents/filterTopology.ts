/*
 * Selects the topology items that pass all conditions of a query, in their original order. The
 * ends are grouped by owner and by cable once, before the filtering, so that the tests for
 * problems and names needn't search the whole topology for each item. Names are read from the
 * settled fields of an item and normalized like the search words.
 */
import type { TopologyItem } from '../../src/core/contracts/recognition.ts';
import { groupBy } from '../../src/core/display/groupBy.ts';
import { toSearchText } from '../../src/core/display/toSearchText.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { groupByOwner, hasProblem, listTerminations, settledFields } from './topologyProblems.ts';

/** Applies the query parameters: they choose a section of the topology and filter its items. */
export function filterTopology(
  topology: readonly TopologyItem[],
  query: URLSearchParams,
): readonly TopologyItem[] {
  // An empty parameter counts as not given.
  const asked = (name: string) => query.get(name) || null;
  const [kind, status, problem] = [asked('kind'), asked('status'), asked('problem')];
  // A filter with nothing left after normalizing is dropped, so blank input doesn't hide all
  // items.
  const names = objectFilters.flatMap((filter) => {
    const wanted = toSearchText(asked(filter) ?? '').trim();
    return wanted ? [{ filter, wanted }] : [];
  });
  const endsByOwner = groupByOwner(listTerminations(topology));
  // Lets a cable be found by the objects at its ends: a search for the Muffe M1 also returns
  // "Kabel K1" if one of its terminations names M1.
  const endsByCable = groupBy(
    topology.filter(({ type }) => type === 'CABLE_TERMINATION'),
    ({ fields }) => fields.sourceSegmentKey,
  );
  // A status may be a category such as CONFLICT or a review status such as CONFIRMED. EVS numbers
  // have to match exactly, so that 1 doesn't also find 11, while other names may match in part.
  return topology.filter(
    (item) =>
      isInSection(item, query.get('section') ?? 'edges') &&
      (kind === null || item.kind === kind) &&
      (status === null || item.category === status || item.status === status) &&
      (problem === null || hasProblem(item, problem, endsByOwner)) &&
      matchesSearch(query, item.key) &&
      names.every(({ filter, wanted }) =>
        findMentioned([item, ...(endsByCable.get(item.key) ?? [])], filter).some((name) =>
          filter === 'evs' ? name === wanted : name.includes(wanted),
        ),
      ),
  );
}

function isInSection({ kind, type }: TopologyItem, section: string): boolean {
  if (section === 'nodes') return !!kind;
  // This section mixes objects with their connections. Unknown section names fall through to the
  // connections, as "edges" does.
  if (section === 'evs') return kind === 'Evs' || !!type?.startsWith('EVS_');
  return !!type;
}

const objectFilters = ['schacht', 'muffe', 'kvz', 'cable', 'evs'] as const;

/** The names of all objects of one kind that the items mention, prepared for searching. */
function findMentioned(items: readonly TopologyItem[], filter: (typeof objectFilters)[number]): string[] {
  return items
    .flatMap((one) => namesIn(one, filter))
    .flatMap((name) => (name ? toSearchText(String(name)) : []));
}

function namesIn(item: TopologyItem, filter: (typeof objectFilters)[number]): unknown[] {
  const { kind, type } = item;
  const fields = settledFields(item);
  // Owner types are stored in capitals by deriveTopology and checkDecision, so they have to be
  // asked for in capitals.
  const owner = (ownerType: string) => (fields.ownerType === ownerType ? fields.ownerDesignation : null);
  switch (filter) {
    case 'schacht':
      // Conditions that don't hold leave false in the list, which findMentioned removes.
      return [fields.schachtNumber, kind === 'Schacht' && fields.number];
    case 'muffe':
      // A SCHACHT_CONTAINS_MUFFE connection has no kind, but its designation is that of the Muffe.
      return [owner('MUFFE'), (kind === 'Muffe' || type === 'SCHACHT_CONTAINS_MUFFE') && fields.designation];
    case 'kvz':
      return [owner('KVZ'), fields.kvzNumber, kind === 'Kvz' && fields.number];
    case 'cable':
      return [fields.cableDesignation, fields.targetCableDesignation];
    case 'evs':
      return [fields.evsNumber, kind === 'Evs' && fields.number];
  }
}
