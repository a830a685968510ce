import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { KvzReadyInput } from '../../core/contracts/planning.ts';
import type { MuffeSpliceAssignment, PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useSentTick } from '../../editing/useSentTick.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './progress.css';

interface Props {
  readonly projectId: string;
  readonly assignment: Pick<MuffeSpliceAssignment | PopSpliceAssignment, 'id' | 'requiresKvzReady'>;
  /** Of the plan. */
  readonly version: number;
  readonly editable: boolean;
}

/** Whether a splice has to wait until its cabinet is ready. */
export function KvzReadyDependency({ projectId, assignment, version, editable }: Props) {
  const { t } = useTexts();
  const { id, requiresKvzReady } = assignment;
  const write = useServerWrite('splicePlan');
  const path = apiPath`/projects/${projectId}/work/dependencies/${id}`;
  const { row, box } = useSentTick({
    write,
    checked: requiresKvzReady,
    disabled: !editable,
    describe: (isRequired) =>
      serverWrite<KvzReadyInput>('PATCH', path, { version, requiresKvzReady: isRequired }),
  });
  if (!editable && !requiresKvzReady) return null;
  return (
    <div ref={row} className="kvz-dependency">
      <label>
        <input {...box} />
        {t('work.dependency')}
      </label>
      <ErrorAlert error={write.error} />
    </div>
  );
}
