/*
 * Builds the pages of an inventory of network objects. The kind in the query picks a lister, which
 * reduces the project's records to a common shape that can be searched and paged. Only the objects
 * on the page are then described in full: first their cables are found, and from these the plans,
 * proposals, reserves and diagnostics that concern them. An EVS takes a different path at several
 * points, because it is tied to tubes and a POP instead of cable ends. The code only reads from
 * the project's records.
 */
import type { AuditScope, InventoryItem } from '../../src/core/contracts/projectAudit.ts';
import { listSuggestions } from '../document-imports/listSuggestions.ts';
import { judgeProposal } from '../plans/judgeProposal.ts';
import { found, Refusal } from '../Refusal.ts';
import { cablesAt } from '../records/cablesAt.ts';
import type { ProposalRecord } from '../records/corrections.ts';
import { splicesOf } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { planningEvsView } from '../views/planningEvsView.ts';
import { takePage } from '../views/takePage.ts';
import { listOwners } from './listOwners.ts';

type InventoryKind = Exclude<AuditScope, 'Project'> | 'Evs';

const MOST_CABLES = 50;

/** One page of the objects of a kind, each with its cables, plans and proposals. */
export function inventoryPage(project: ProjectRecord, query: URLSearchParams) {
  const kind = query.get('kind') ?? '';
  if (!isListed(kind)) throw new Refusal(400, 'VALIDATION_ERROR');
  // The number of a Muffe's Schacht lies in a nested object, so it is taken out and passed on its
  // own. That way a Muffe is also found by the number of its Schacht.
  const objects = listers[kind](project).filter(({ schacht, ...object }) =>
    matchesSearch(query, schacht?.number ?? '', ...texts(object)),
  );
  const page = takePage(query, objects);
  return { ...page, items: page.items.map((object) => describe(project, kind, object)) };
}

function isListed(kind: string): kind is InventoryKind {
  // Looks at own properties only, so a query such as kind=toString is refused instead of reaching
  // an inherited function. It also makes the later access to the listers sure to find one.
  return Object.hasOwn(listers, kind);
}

type Named = Pick<
  InventoryItem,
  'id' | 'designation' | 'number' | 'cableDesignation' | 'schacht' | 'address' | 'popId'
>;

/**
 * Each lister copies just the fields that identify an object. These end up in the answer through
 * the spread in describe, so a field added here is also sent.
 */
const listers: Readonly<Record<InventoryKind, (project: ProjectRecord) => Named[]>> = {
  Schacht: ({ schachts }) =>
    [...schachts.values()].map(({ id, number, address }) => ({ id, number, address })),
  Kvz: ({ kvz }) => [...kvz.values()].map(({ id, number, address }) => ({ id, number, address })),
  Muffe: ({ muffen, schachts }) =>
    [...muffen.values()].map(({ id, designation, schachtId }) => {
      // A Muffe has no address of its own in this view and shows that of its Schacht.
      const { number, address } = found(schachts.get(schachtId));
      return { id, designation, schacht: { number }, address };
    }),
  Pop: ({ pops }) => [...pops.values()].map(({ id, designation, address }) => ({ id, designation, address })),
  CableConnection: ({ cables }) =>
    [...cables.values()].map((cable) => ({ id: cable.id, cableDesignation: nameCable(cable) })),
  Evs: ({ evs, pops }) =>
    [...evs.values()].map(({ id, number, popId }) => {
      // The designation of the POP stands in for an address, so searching for a POP also finds its
      // EVS.
      return { id, number, popId, address: found(pops.get(popId)).designation };
    }),
};

/**
 * Missing values become empty strings, so that the search never sees the words "null" or
 * "undefined".
 */
function texts({ designation, number, cableDesignation, address }: Named): string[] {
  return [designation, number, cableDesignation, address].map((text) => String(text ?? ''));
}

function describe(project: ProjectRecord, kind: InventoryKind, object: Named): InventoryItem {
  const { id } = object;
  const cables = listCables(project, kind, id);
  // Superseded plans are left out, so reserves and assignments aren't counted again from an
  // earlier plan.
  const plans = [...project.plans.values()].filter(
    (plan) => plan.status !== 'SUPERSEDED' && isConcerned(plan, kind, object, cables),
  );
  const tubeIds = new Set(cables.flatMap((cable) => cable.tubeIds));
  // An EVS is matched by its number, any other object by its tubes; a PAIR also matches by its
  // target tube. The proposal's plan must concern the object too, which keeps apart EVS with the
  // same number in different POPs.
  const proposals = [...project.proposals.values()].filter(
    (proposal) =>
      (kind === 'Evs'
        ? proposal.kind === 'EVS' && proposal.evsNumber === object.number
        : tubeIds.has(proposal.sourceTubeId) ||
          (proposal.kind === 'PAIR' && tubeIds.has(proposal.targetTubeId))) &&
      isConcerned(found(project.plans.get(proposal.planId)), kind, object, cables),
  );
  // An EVS can't be the scope of listOwners, which would refuse it with a validation error.
  const diagnostics = kind === 'Evs' ? [] : listDiagnostics(project, { kind, id });
  const planned = proposals.flatMap(({ plannedEvsNumber }) => plannedEvsNumber ?? []);
  // Only the list of cables is cut. With 60 cables, 50 are shown and truncated is true, but
  // reserves, proposals and assignments still cover all 60. Assignments go through a Set because a
  // splice between two of the cables is found from both sides and must count once.
  return {
    ...object,
    reserves: plans
      .filter(({ status }) => status === 'APPROVED')
      .flatMap(({ reserves }) => reserves.filter(({ tubeId }) => tubeIds.has(tubeId))).length,
    unknownPhysicalLinks: diagnostics.filter(({ reason }) => reason === 'UNKNOWN_PHYSICAL_END').length,
    truncated: cables.length > MOST_CABLES,
    cables: cables.slice(0, MOST_CABLES).map((cable) => cableView(project, cable)),
    mainCables:
      kind === 'Kvz' ? listMainCables(project, cables).map((cable) => cableView(project, cable)) : null,
    generationDiagnostics: diagnostics,
    muffen: kind === 'Schacht' ? listMuffen(project, id) : null,
    plannedEvs: kind === 'Evs' ? null : [...new Set(planned)].sort((a, b) => a - b),
    proposals: countProposals(project, proposals),
    plans: plans.map((plan) => ({
      id: plan.id,
      status: plan.status,
      cables: plan.cables.map(({ cableId, role }) => ({ connectionId: cableId, role })),
    })),
    assignments: plans.map((plan) => ({
      planId: plan.id,
      _count: new Set(cables.flatMap((cable) => splicesOf(plan, cable))).size,
    })),
    ...(kind === 'Evs' && auditEvs(project, id, proposals)),
  };
}

function listCables(project: ProjectRecord, kind: InventoryKind, id: string): CableRecord[] {
  switch (kind) {
    case 'CableConnection':
      return [found(project.cables.get(id))];
    case 'Schacht':
      // A cable between two Muffen of the same Schacht is found at both, and the Set keeps it
      // once.
      return [...new Set(listMuffen(project, id).flatMap((muffe) => cablesAt(project, muffe.id)))];
    case 'Evs':
      // No cable ends at an EVS in these records, so its cables are those with a tube that a
      // current plan assigns to it as the source.
      return [...project.cables.values()].filter(({ tubeIds }) =>
        [...project.plans.values()].some(
          ({ status, assignments }) =>
            status !== 'SUPERSEDED' &&
            assignments.some(({ evsId, sourceTubeId }) => evsId === id && tubeIds.includes(sourceTubeId)),
        ),
      );
    default:
      return cablesAt(project, id);
  }
}

function listMuffen({ muffen }: ProjectRecord, schachtId: string) {
  return [...muffen.values()]
    .filter((muffe) => muffe.schachtId === schachtId)
    .map(({ id, designation }) => ({ id, designation }));
}

/**
 * Whether a plan concerns the object. Muffen and POPs have their own plans, an EVS belongs to the plans of its POP,
 * and any other object to the plans that use its cables.
 */
function isConcerned(
  { ownerId, cables: planned }: PlanRecord,
  kind: InventoryKind,
  { id, popId }: Named,
  cables: readonly CableRecord[],
): boolean {
  if (kind === 'Muffe' || kind === 'Pop') return ownerId === id;
  if (kind === 'Evs') return ownerId === popId;
  // A Schacht, a Kvz or a cable has no plans of its own. One shared cable is enough, so an object
  // without cables is concerned by no plan.
  return planned.some(({ cableId }) => cables.some((cable) => cable.id === cableId));
}

/** Lists what the last applied import couldn't resolve at an object. */
function listDiagnostics(
  project: ProjectRecord,
  scope: { readonly kind: Exclude<InventoryKind, 'Evs'>; readonly id: string },
) {
  // A Map keeps the order of insertion, so this is the application added last among those still
  // applied.
  const last = [...project.importApplications.values()].findLast(({ status }) => status === 'APPLIED');
  if (last === undefined) return [];
  return listOwners(project, scope).flatMap((owner) => listSuggestions(project, last, owner).diagnostics);
}

/** Lists the source cables that approved plans splice onto the given cables. */
function listMainCables(project: ProjectRecord, cables: readonly CableRecord[]): CableRecord[] {
  const tubeIds = new Set(cables.flatMap((cable) => cable.tubeIds));
  // An assignment may have no target tube, as when it leads to an EVS. The empty string then
  // stands for an id that no tube has.
  const splices = [...project.plans.values()]
    .filter(({ status }) => status === 'APPROVED')
    .flatMap(({ assignments }) => assignments.filter(({ targetTubeId }) => tubeIds.has(targetTubeId ?? '')));
  const sources = splices.flatMap(({ sourceTubeId }) => project.tubes.get(sourceTubeId)?.cableId ?? []);
  // Several tubes of one cable are often spliced, so the ids are made unique before the cables are
  // looked up. Tubes or cables that no longer exist are dropped without an error.
  return [...new Set(sources)].flatMap((cableId) => project.cables.get(cableId) ?? []);
}

/**
 * A continuity joins two cables, and this cable may be on either side: the first list has those
 * that start from it, the second those that lead to it.
 */
function cableView({ continuities }: ProjectRecord, cable: CableRecord): InventoryItem['cables'][number] {
  const { id, cableDesignation, lineIdentifier, rezizCount, ends, tubeIds } = cable;
  return {
    ...{ id, cableDesignation, lineIdentifier, rezizCount },
    ends: ends.map(({ side, point }) => ({ side, ...point })),
    _count: { tubes: tubeIds.length },
    continuitySources: continuities.filter(({ sourceCableId }) => sourceCableId === id),
    continuityTargets: continuities.filter(({ targetCableId }) => targetCableId === id),
  };
}

/**
 * Groups proposals by kind, state and the judged category. Two proposals that agree in all three
 * give one entry with a _count of 2, and a third that differs in state adds an entry of its own
 * with 1.
 */
function countProposals(project: ProjectRecord, proposals: readonly ProposalRecord[]) {
  const counts = new Map<string, InventoryItem['proposals'][number]>();
  for (const proposal of proposals) {
    const { kind: proposalKind, state } = proposal;
    const reviewCategory = judgeProposal(project, proposal);
    const key = [proposalKind, state, reviewCategory].join(' ');
    const _count = (counts.get(key)?._count ?? 0) + 1;
    counts.set(key, { proposalKind, state, reviewCategory, _count });
  }
  return [...counts.values()];
}

/** Shows which details of an EVS are verified: its number, the tubes on it, and its positions. */
function auditEvs(project: ProjectRecord, evsId: string, proposals: readonly ProposalRecord[]) {
  const evs = found(project.evs.get(evsId));
  const { occupancyConfirmedAt, positions } = planningEvsView(project, evs);
  // One region that originates from this EVS is enough to verify its number; otherwise a confirmed
  // occupancy does.
  const isDocumented = [...project.regions.values()].some(({ origin }) => origin?.objectId === evsId);
  // Of three positions, one OCCUPIED, one UNKNOWN and one in another state, linksVerified is 1 and
  // positionsVerified is 2.
  return {
    occupancyConfirmedAt,
    evsAudit: {
      numberVerified: isDocumented || occupancyConfirmedAt !== null,
      linksVerified: positions.filter(({ state }) => state === 'OCCUPIED').length,
      linkCandidates: proposals.filter(({ state }) => state === 'OPEN').length,
      positionsVerified: positions.filter(({ state }) => state !== 'UNKNOWN').length,
      positions: positions.map(({ id, cassetteNumber, code, state }) => ({
        id,
        cassetteNumber,
        code,
        state,
      })),
    },
  };
}
