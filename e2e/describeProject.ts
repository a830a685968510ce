import { found } from '../server/Refusal.ts';
import type { PlanRecord } from '../server/records/plans.ts';
import type { ProjectRecord } from '../server/records/project.ts';
import { groupBy } from '../src/core/display/groupBy.ts';

/** Summarizes the network of a project and all its splices. */
export function describeProject({ schachts, pops, cables, tubes, evs, plans, muffen, kvz }: ProjectRecord) {
  const places = new Map([
    ...[...kvz.values()].map(({ id, number }) => [id, number] as const),
    ...[...muffen.values(), ...pops.values()].map(({ id, designation }) => [id, designation] as const),
  ]);
  const nameTube = (id: string): [cable: string, tube: number] => {
    const { cableId, number } = found(tubes.get(id));
    return [found(cables.get(cableId)?.cableDesignation), number];
  };
  const namePosition = (evsId: string, positionId: string): [evs: string, position: string] => {
    const { number, cassettes } = found(evs.get(evsId));
    const positions = cassettes.flatMap((cassette) =>
      cassette.positions.map(({ id, code }) => [id, `${cassette.number}${code}`] as const),
    );
    return [`EVS ${number}`, found(new Map(positions).get(positionId))];
  };
  const describePlan = ({ assignments, reserves }: PlanRecord) => {
    const uses = [
      ...assignments.map(({ sourceTubeId, targetTubeId, evsId, positionId }) => ({
        from: nameTube(sourceTubeId),
        to: targetTubeId ? nameTube(targetTubeId) : namePosition(found(evsId), found(positionId)),
      })),
      ...reserves.map(({ tubeId, note }) => ({ from: nameTube(tubeId), to: [note ?? 'frei', ''] })),
    ];
    return [...groupBy(uses, ({ from, to }) => `${from[0]} ${to[0]}`).values()].map((own) => {
      const [cables, numbers, targets, parts] = [
        own.map(({ from }) => from[0]),
        own.map(({ from }) => from[1]),
        own.map(({ to }) => to[0]),
        own.map(({ to }) => to[1]),
      ];
      return `${cables[0]}: ${numbers.join(' ')} → ${targets[0]} ${parts.join(' ')}`.trim();
    });
  };
  return {
    addresses: [...schachts.values(), ...pops.values()].map(({ address }) => address),
    cables: [...cables.values()].map(({ cableDesignation, rezizCount, ends }) =>
      [`${cableDesignation} (${rezizCount})`, ...ends.map(({ point }) => places.get(point.id))].join(' – '),
    ),
    ...Object.fromEntries([...plans.values()].map((plan) => [places.get(plan.ownerId), describePlan(plan)])),
  };
}
