/*
 * Answers two questions about objects: which ones match a search, and where in the documents they
 * were read. A search lists all objects of a kind, in the project or in the network that belongs
 * to a plan, then narrows them by parent, plan and text before sorting and paging. The sources are
 * collected for each requested id and paged separately. Both routes are open to employees, but
 * regions of withdrawn documents are left out for them.
 */
import { ENTITY_KINDS } from '../../src/core/contracts/enumerations.ts';
import {
  type ObjectSource,
  type ObjectSources,
  SEARCHED_KINDS,
  type SearchedKind,
} from '../../src/core/contracts/objectSearch.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { projectRequest } from '../http/request.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { RegionRecord } from '../records/documents.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type ListedObject, listObjects } from '../views/listObjects.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { pageOfViews } from '../views/takePage.ts';

/** Searching for an object to refer to, and finding the regions in documents from which objects were read. */
export const searchRequests = [
  projectRequest('GET /object-search/:kind', {}, (call) => {
    const { project, query, param } = call;
    const kind = knownKind(SEARCHED_KINDS, param('kind'));
    const planId = query.get('planId');
    const plan = planId === null ? undefined : found(project.plans.get(planId));
    // With a plan, objects and labels come from the network made for it, so everything below must
    // use this network and not the project.
    const network = plan === undefined ? project : networkFor(project, plan);
    const objects = listObjects(network, kind);
    // The filter is built once per request, so the sets of cables aren't calculated again for each
    // object.
    const isWanted = limitSearch(network, query, kind, plan);
    const matches = objects
      .filter((object) => isWanted(object) && matchesSearch(query, object.label))
      .sort((a, b) => naturalCompare(a.label, b.label));
    // This looks through all objects of the kind, not just the matches, so a form can still name
    // its current choice while the user searches for something else.
    const selected = objects.find(({ id }) => id === query.get('selectedId'));
    return { ...pageOfViews(query, matches, nameObject), selected: selected && nameObject(selected) };
  }),

  projectRequest('GET /object-sources/:kind', {}, ({ project, query, param, user }) => {
    // Only the check matters here, since the ids alone decide which regions are found.
    knownKind(ENTITY_KINDS, param('kind'));
    // Repeated ids count once. Without any ids the set is empty, and so is the answer.
    const ids = new Set(query.get('ids')?.split(','));
    if (ids.size > MOST_SOURCE_IDS) throw new Refusal(400, 'VALIDATION_ERROR');
    const items: Record<string, ObjectSources> = {};
    // Employees can't open withdrawn documents.
    const canOpen = ({ documentId }: RegionRecord) =>
      user.role === 'ADMIN' || project.documents.get(documentId)?.withdrawnAt === null;
    for (const id of ids) {
      // Regions that the user can't open are removed before paging, so they don't show in the
      // total either.
      const page = pageOfViews(
        query,
        listSources(project, id).filter(canOpen),
        (region) => sourceOf(project, region),
        REGIONS_PER_PAGE,
      );
      // Objects without any such region get no key at all, so a caller must expect ids to be
      // missing.
      if (page.total > 0) items[id] = { regions: page.items, total: page.total };
    }
    return { items };
  }),
];

/**
 * The limit applies to distinct ids: 50 are accepted, 51 are refused.
 */
const MOST_SOURCE_IDS = 50;
const REGIONS_PER_PAGE = 5;

function knownKind<Kind extends string>(kinds: readonly Kind[], asked: string): Kind {
  return found(kinds.find((kind) => kind === asked));
}

/**
 * Finds the regions that document an object. A splice also has the regions of the proposal that it was made from.
 */
function listSources({ regions, proposals }: ProjectRecord, id: string): RegionRecord[] {
  // This finds the proposal itself if its id was asked for, and the proposals that resulted in the
  // object.
  const origins = [...proposals.values()].filter(
    (proposal) => proposal.id === id || proposal.resultId === id,
  );
  const objectIds = new Set([id, ...origins.map((proposal) => proposal.id)]);
  const regionIds = new Set(origins.flatMap((proposal) => proposal.regionIds));
  // A region can be linked in two ways: a proposal lists its id, or its origin names the object or
  // proposal. If splice X came from proposal P with region R, then R is found, and so are regions
  // with X or P as their origin. A region linked both ways is still listed once.
  return [...regions.values()].filter(
    (region) => regionIds.has(region.id) || objectIds.has(region.origin?.objectId ?? ''),
  );
}

function sourceOf(project: ProjectRecord, { id, documentId, pageNumber, note }: RegionRecord): ObjectSource {
  const { title, documentVersion, isCurrent } = found(project.documents.get(documentId));
  return { id, documentId, pageNumber, note, title, documentVersion, isCurrent };
}

/**
 * Leaves out the parentId, which is only needed for filtering.
 */
function nameObject({ id, label }: ListedObject) {
  return { id, label };
}

/**
 * Limits a search to the parts of a given object, and to what a plan can use: cables, their tubes, and the POP's
 * EVS.
 */
function limitSearch(
  network: ProjectRecord,
  query: URLSearchParams,
  kind: SearchedKind,
  plan: PlanRecord | undefined,
): (object: ListedObject) => boolean {
  const parentId = query.get('parentId');
  const isOfParent = (object: ListedObject) => parentId === null || object.parentId === parentId;
  if (plan === undefined) return isOfParent;
  switch (kind) {
    case 'Evs':
      // An EVS has its POP as parent, so a plan whose owner isn't a POP finds none.
      return (object) => isOfParent(object) && object.parentId === plan.ownerId;
    case 'CableTube': {
      const cableIds = includedCables(plan, query.get('role'));
      // The parent of a tube is its cable, so a parentId can narrow the tubes to a single cable of
      // the plan.
      return (object) => isOfParent(object) && cableIds.has(object.parentId ?? '');
    }
    case 'CableConnection': {
      const isAvailable = query.get('scope') === 'AVAILABLE';
      // The role is ignored for available cables, because they only get one as part of the plan.
      const cableIds = isAvailable ? availableCables(network, plan) : includedCables(plan, query.get('role'));
      // A parentId has no effect on cables within a plan.
      return ({ id }) => cableIds.has(id);
    }
    default:
      return isOfParent;
  }
}

/** Cables have no role at a POP, since all of them are incoming. */
function includedCables({ cables }: PlanRecord, wanted: string | null): Set<string> {
  // A cable without a role passes whatever role is wanted. If OUTGOING is wanted, cables with
  // OUTGOING or null remain and those with INCOMING are dropped.
  const included = cables.filter(({ role }) => wanted === null || role === null || role === wanted);
  return new Set(included.map(({ cableId }) => cableId));
}

/** The cables that can be added to a plan: those that end at its owner and whose tubes are known. */
function availableCables(network: ProjectRecord, { ownerId, cables }: PlanRecord): Set<string> {
  // Only null means unknown, so a cable with a count of 0 would stay.
  const physical = cablesAt(network, ownerId).filter(({ rezizCount }) => rezizCount !== null);
  const ids = new Set(physical.map(({ id }) => id));
  // Cables that the plan already has can't be added again. Deleting an id that isn't in the set
  // does nothing.
  for (const { cableId } of cables) ids.delete(cableId);
  return ids;
}
