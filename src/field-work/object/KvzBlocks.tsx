import { CassetteCountDialog } from '../../editing/CassetteCountDialog.tsx';
import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { FieldChecks } from './FieldChecks.tsx';
import { listChecklist } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import { readRecordState } from './readRecordState.ts';

export function FieldKvzChecklist(props: BlockProps) {
  const { object, snapshot, remaining } = props.work;
  const { t } = useTexts();
  // Known cables have a label at each end, which replaces the cabinet's single check for a cable label.
  const checks = listChecklist(object, snapshot, remaining.cables.length > 0);
  return (
    <section className="panel">
      <h2>{t('installationChecklist')}</h2>
      <FieldChecks {...props} checks={checks} />
    </section>
  );
}

export function FieldKvzCassettes({ work, writes, isBusy, onComment }: BlockProps) {
  const { t } = useTexts();
  const { object, snapshot, stored } = work;
  const queued = work.latest('KVZ_CASSETTES', object.id);
  return (
    <section className="panel">
      <h2>{t('screenNav.kvzTiles.cassettes')}</h2>
      <CassetteCountDialog
        planned={snapshot.plannedCassettes ?? 0}
        installed={queued?.wire.payload.installed ?? snapshot.installedCassettes ?? 0}
        disabled={isBusy}
        actions={
          <PhotoQuickAdd
            projectId={stored.project.id}
            objectId={object.id}
            kind={object.kind}
            type="KVZ_CHECKLIST"
            code="CASSETTES"
            label={t('checklist.CASSETTES')}
            onComment={() => onComment('itemCode:CASSETTES')}
          />
        }
        onSave={(installed) =>
          writes.queueFromDialog({
            operationType: 'KVZ_CASSETTES',
            objectId: object.id,
            objectType: 'Kvz',
            payload: { installed },
            baseVersion: snapshot.cassetteVersion ?? 0,
          })
        }
      />
      <RecordBadge {...readRecordState(work, 'KVZ_CASSETTES', object.id)} />
    </section>
  );
}
