import type { UnallocatedTubeSet } from '../../../src/core/contracts/engineeringWorkspace.ts';
import type { ImportCable } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { looseTubesOf } from '../findings.ts';
import type { Survey } from '../Survey.ts';

/** Returns the tubes that no row of their closure mentions, by the closure's key. */
export function findLooseTubes(survey: Survey): ReadonlyMap<string, UnallocatedTubeSet[]> {
  const sets = survey.model.issues.flatMap((issue) => {
    const loose = looseTubesOf(issue);
    const cable = survey.cableOf(loose?.cableKey ?? '');
    if (loose?.scope !== 'MUFFE' || cable === undefined) return [];
    const { tubes } = loose;
    const set = {
      cableId: survey.idOf(cable.key),
      cableLabel: cable.cableDesignation,
      tubePrefix: tubeWordOf(cable),
      rezizCount: cable.rezizCount,
      tubes,
    };
    return { place: issue.objectKey ?? '', set };
  });
  const byPlace = groupBy(sets, ({ place }) => place);
  return new Map([...byPlace].map(([place, own]) => [place, own.map(({ set }) => set)]));
}

/** Returns "HK-Bd" for a cable whose tubes are named "HK-Bd 1" and so on. */
export function tubeWordOf({ tubes }: ImportCable): string {
  return tubes[0]?.designation.replace(/ \d+$/, '') ?? 'Bd';
}
