/*
 * Simulates the server in memory for the tools of a draft. `show` renders a page that loads the
 * plan and hands it to the tools; their GET requests are answered by `read`, everything else by
 * `write`. Both share `taken`, which records used tubes and positions, and the plan's counts, the
 * tubes and the EVS positions are derived from it on each read. Tests may change `taken`,
 * `version` and `losesAnswer` directly to play another user or a lost answer.
 */
import { useQuery } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { CableConnection, CableTube } from '../../core/contracts/cables.ts';
import type {
  EvsDetail,
  MuffeSplicePlan,
  PopSpliceAssignment,
  PopSplicePlan,
} from '../../core/contracts/splicePlans.ts';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { makeCable, projectId } from '../../editing/editingFixtures.ts';
import { makeAssignment, makeMuffePlan } from '../planFixtures.ts';
import { type PlanKind, planKinds } from '../planKinds.ts';

/**
 * Builds a fixed id in UUID form from one hexadecimal digit and a number: `idOf('a', 9)` gives
 * `aaaaaaaa-0000-4000-8000-000000000009`. Objects that share a digit need different numbers, as
 * the EVS, its cassette and its positions do under 'f'.
 */
const idOf = (kind: string, number: number) =>
  `${kind.repeat(8)}-0000-4000-8000-${String(number).padStart(12, '0')}`;

export const planId = idOf('a', 9);
export const ownerId = idOf('b', 1);
export const evsId = idOf('f', 1);
export const cassetteId = idOf('f', 2);
export const positionIds = [idOf('f', 3), idOf('f', 4)] as const;
export const trunk = makeCable({ id: idOf('c', 1), cableDesignation: 'HK 7', origin: 'POP', ends: [] });
export const branch = makeCable({
  id: idOf('c', 2),
  cableDesignation: 'VK 3',
  origin: 'DISTRIBUTION',
  kvzId: idOf('b', 2),
  ends: [],
});

/**
 * Compares by identity, so pass the exported `trunk` itself; a copy of it would get the ids of the
 * branch's tubes.
 */
export const tubeIdOf = (cable: CableConnection, number: number) => idOf(cable === trunk ? 'd' : 'e', number);
const numbers = Array.from({ length: 30 }, (_, index) => index + 1);

/**
 * One shape for the different write bodies: a missing list becomes empty, so `write` can go
 * through all of them. Of a row only the first and last entries, the tube and the position, are
 * checked to be strings, so a row without a position is refused.
 */
const Written = z.object({
  version: z.number(),
  requestId: z.string().optional(),
  pairs: z.array(z.object({ sourceTubeId: z.string(), targetTubeId: z.string() })).default([]),
  rows: z.array(z.tuple([z.string(), z.unknown(), z.unknown(), z.string()])).default([]),
  tubeIds: z.array(z.string()).default([]),
});

/**
 * For tests: a draft on the server that works both as a closure's and as a POP's. Its cables have thirty tubes
 * each.
 */
export class FakeDraft {
  version = 4;
  losesAnswer = false;
  /**
   * Keyed by tube ids and position ids alike; an id that is missing counts as free.
   */
  readonly taken = new Map<string, CableTube['allocation']>();
  private readonly requestIds = new Set<string | undefined>();
  private readonly pairs: z.infer<typeof Written>['pairs'] = [];

  private cables: readonly CableConnection[];

  constructor(cables: readonly CableConnection[]) {
    this.cables = cables;
  }

  /** Renders tools that work on this draft. */
  show<Plan>(kind: PlanKind, contract: z.ZodType<Plan>, tools: (plan: Plan) => ReactNode) {
    const draftPage = <DraftPage {...{ kind, contract }}>{tools}</DraftPage>;
    // `server` is read only when a request comes in, after it has been assigned. The write branch
    // relies on the current request already being the last entry of `sent`.
    const server = renderWithServer(draftPage, (to) =>
      to.startsWith('GET')
        ? this.read(new URL(to.slice('GET '.length), window.location.href))
        : this.write(to, Written.parse(server.sent.at(-1)?.body)),
    );
    return server;
  }

  private read({ pathname, searchParams }: URL): unknown {
    const what = pathname.split('/').at(-1);
    switch (what) {
      case 'CableConnection': {
        const byRole = { INCOMING: trunk, OUTGOING: branch };
        // Without a role in the request `wanted` is undefined and the cables are not filtered.
        const wanted = Object.entries(byRole).find(([role]) => role === searchParams.get('role'))?.[1];
        const cables = searchParams.get('scope') === 'INCLUDED' ? this.cables : [];
        return pageOf(
          cables
            .filter((cable) => !wanted || cable === wanted)
            .map(({ id, cableDesignation }) => ({ id, label: cableDesignation })),
        );
      }
      case 'tubes': {
        // Any id other than the trunk's is answered with the branch's tubes. The request has to
        // name its page: a missing one becomes 0 and yields no rows.
        const cable = searchParams.get('connectionId') === trunk.id ? trunk : branch;
        const tubes = numbers.map((number) => this.tube(cable, number));
        const state = searchParams.get('state');
        return pageOf(
          tubes.filter(({ allocation }) => !state || allocation === state),
          Number(searchParams.get('page')),
        );
      }
      case 'assignments':
        if (!pathname.includes('/pop-')) return pageOf(this.pairs.map((pair) => this.splice(pair)));
        // For a POP only the fixed `popSplice` can be listed, and only once its position is taken.
        return pageOf(this.taken.has(positionIds[0]) ? [popSplice] : []);
      case 'evs':
        return pageOf([evs]);
      case evsId:
        return this.evsDetail();
      default:
        return this.plan();
    }
  }

  private write(to: string, { version, requestId, pairs, rows, tubeIds }: z.infer<typeof Written>): unknown {
    // Has to come before the version check: a repeated write still carries its old version and
    // would otherwise be refused as stale.
    if (requestId !== undefined && this.requestIds.has(requestId)) return {};
    if (version !== this.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    // From here on the write counts as stored, even if its answer is lost below.
    this.version += 1;
    this.requestIds.add(requestId);
    this.pairs.push(...pairs);
    if (to.startsWith('DELETE')) this.cables = this.cables.filter(({ id }) => !to.endsWith(id));
    // A pair contributes both of its tubes, a row its tube and its position.
    const spliced = [
      ...pairs.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]),
      ...rows.flatMap(([tubeId, , , positionId]) => [tubeId, positionId]),
    ];
    for (const id of spliced) this.taken.set(id, 'ASSIGNED');
    for (const id of tubeIds) this.taken.set(id, 'RESERVE');
    if (!this.losesAnswer) return {};
    // Reset at once, so just one answer is lost and the next write is answered normally.
    this.losesAnswer = false;
    return new Response('', { status: 503 });
  }

  private plan(): MuffeSplicePlan & PopSplicePlan {
    const cables = this.cables.map((cable) => {
      // Counted anew from `taken`: with one trunk tube spliced, the trunk has 1 assigned, 0
      // reserved and 29 unallocated.
      const count = (allocation: CableTube['allocation']) =>
        numbers.filter((number) => this.tube(cable, number).allocation === allocation).length;
      return {
        connectionId: cable.id,
        role: cable === trunk ? ('INCOMING' as const) : ('OUTGOING' as const),
        cable,
        completed: 0,
        assigned: count('ASSIGNED'),
        reserved: count('RESERVE'),
        unallocated: count('UNASSIGNED'),
      };
    });
    const { version } = this;
    // The owner's id is set as both `muffeId` and `popId`, so the same object suits the contract
    // of either kind.
    return { ...makeMuffePlan({ id: planId, muffeId: ownerId, version }), popId: ownerId, cables };
  }

  private tube(cable: CableConnection, number: number): CableTube {
    const id = tubeIdOf(cable, number);
    const allocation = this.taken.get(id) ?? 'UNASSIGNED';
    const { id: connectionId, origin } = cable;
    return { id, connectionId, number, rezizCount: 12, designation: null, origin, allocation };
  }

  private splice({ sourceTubeId, targetTubeId }: z.infer<typeof Written>['pairs'][number]) {
    // Listed pairs differ only in their tube ids; everything else comes from the same
    // `makeAssignment(1)`.
    const splice = makeAssignment(1);
    const { source, target } = splice;
    return { ...splice, source: { ...source, id: sourceTubeId }, target: { ...target, id: targetTubeId } };
  }

  private evsDetail(): EvsDetail {
    // `half` 0 gives position A with 1 to 12, and `half` 1 gives position B with 13 to 24.
    const positions = positionIds.map((id, half) => ({
      id,
      code: half === 0 ? ('A' as const) : ('B' as const),
      rezizFrom: half * 12 + 1,
      rezizTo: half * 12 + 12,
      assignment: this.taken.has(id) ? popSplice : null,
    }));
    return { ...evs, cassettes: [{ id: cassetteId, number: 1, positions }], needsClarification: [] };
  }
}

interface PageProps<Plan> {
  readonly kind: PlanKind;
  readonly contract: z.ZodType<Plan>;
  readonly children: (plan: Plan) => ReactNode;
}

/**
 * Renders nothing until the plan has loaded. The path `/draft` matches no case in `read` and so
 * falls through to the plan.
 */
function DraftPage<Plan>({ kind, contract, children }: PageProps<Plan>) {
  const key = queryKeys.reziz(planKinds[kind].topics.plan, planId);
  const { data: plan } = useQuery(readQuery(key, apiPath`/draft`, contract));
  return plan && children(plan);
}

const evs = { id: evsId, projectId, popId: ownerId, number: 1, note: null, version: 1 };
/**
 * Trunk tube 1 on position A. A test that expects a stored POP splice to be found has to enter
 * exactly this one, since `read` lists no other.
 */
const popSplice: PopSpliceAssignment = {
  id: idOf('9', 2),
  planId,
  popId: ownerId,
  sourceTubeId: tubeIdOf(trunk, 1),
  evsId,
  cassetteId,
  positionId: positionIds[0],
  note: null,
  needsClarification: false,
  rezizFrom: 1,
  rezizTo: 12,
  sourceTube: { id: tubeIdOf(trunk, 1), number: 1, connectionId: trunk.id, rezizCount: 12 },
  cable: trunk,
  evs: null,
  cassette: null,
  position: null,
  progress: makeAssignment(1).progress,
  source: null,
  requiresKvzReady: false,
};

/**
 * Pages count from 1, and `total` covers all rows rather than the slice returned.
 */
function pageOf<Row>(rows: readonly Row[], page = 1) {
  const items = rows.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE);
  return { items, total: rows.length, page, pageSize: PAGE_SIZE };
}
