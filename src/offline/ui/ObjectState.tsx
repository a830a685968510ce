import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { objectState } from '../work/objectState.ts';

interface Props {
  readonly object: WorkObject;
  readonly snapshot?: SnapshotData | null | undefined;
  readonly isBlocked: boolean;
}

/** An object's progress, and whether it needs attention. */
export function ObjectState({ object, snapshot, isBlocked }: Props) {
  const { t } = useTexts();
  return (
    <>
      <StatusBadge status={objectState(object, snapshot)} />
      {isBlocked && (
        <>
          {' '}
          <StatusBadge status="BLOCKED" label={t('remaining.attention')} />
        </>
      )}
    </>
  );
}
