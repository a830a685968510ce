import { useMemo } from 'react';
import type { TechnicalChange } from '../../core/contracts/technicalChanges.ts';
import { followLight } from './followLight.ts';
import { UnlitPoints } from './UnlitPoints.tsx';
import { useDraftsOf } from './useDraftsTogether.ts';
import { useSurroundings } from './useLight.ts';

interface Props {
  readonly projectId: string;
  readonly change: Pick<TechnicalChange, 'plans'>;
}

/** Who gets no light once the drafts of a change are in force together. */
export function ChangeLight({ projectId, change }: Props) {
  const drafts = useDraftsOf(projectId, change.plans);
  const surroundings = useSurroundings(projectId, drafts);
  const lights = useMemo(
    () =>
      drafts.map((draft) =>
        followLight(draft, { ...surroundings, together: drafts.filter((other) => other !== draft) }),
      ),
    [drafts, surroundings],
  );
  return (
    <UnlitPoints
      unlitPoints={lights.flatMap(({ unlitPoints }) => unlitPoints)}
      lacksPop={lights.some(({ lacksPop }) => lacksPop)}
    />
  );
}
