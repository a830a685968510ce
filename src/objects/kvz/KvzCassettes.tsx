import { useIsMutating } from '@tanstack/react-query';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { KvzCassettesInput, KvzDetail } from '../../core/contracts/kvz.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { CassetteCountDialog } from '../../editing/CassetteCountDialog.tsx';
import { useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { useOptimisticChoice } from '../../editing/writing/useOptimisticChoice.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzCassetteForm } from './KvzCassetteForm.tsx';
import { KVZ_FIGURES } from './kvzFigures.ts';
import { kvzPath } from './kvzPath.ts';
import { kvzQuery } from './useKvz.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly isAdmin: boolean;
}

/** Counts the installed cassettes. Only administrators can change how many are planned. */
export function KvzCassettes({ kvz, isAdmin }: Props) {
  const { t } = useTexts();
  const comment = useNavigateToComments('Kvz', kvz);
  const count = useServerWrite('cabinetCassettes');
  const sent = useOptimisticChoice<number>(count, kvz.cassetteVersion);
  // Ignores a count that is still being saved, since the dialog shows that itself.
  const counted = count.isPending ? undefined : sent.choice;
  const isBusy = useIsMutating({ mutationKey: [KVZ_FIGURES] }) > 0;

  function saveCount(installedCassettes: number) {
    const { plannedCassettes } = kvz;
    sent.remember(installedCassettes);
    const path = joinPaths(kvzPath(kvz), apiPath`/cassettes`);
    const body = { plannedCassettes, installedCassettes, version: sent.version };
    return count.mutateAsync(
      serverWrite<KvzCassettesInput>('PATCH', path, body, searchChange(kvzQuery(kvz))),
    );
  }

  return (
    <section className="panel">
      <CassetteCountDialog
        planned={kvz.plannedCassettes}
        installed={counted ?? kvz.installedCassettes}
        disabled={isBusy}
        onSave={saveCount}
        actions={
          <PhotoQuickAdd
            projectId={kvz.projectId}
            objectId={kvz.id}
            kind="Kvz"
            type="KVZ_CHECKLIST"
            code="CASSETTES"
            label={t('checklist.CASSETTES')}
            onComment={() => comment({ value: 'CASSETTES', label: t('checklist.CASSETTES') })}
          />
        }
      />
      {isAdmin && (
        <CollapsibleSection title={t('plannedCassettes')}>
          <KvzCassetteForm kvz={kvz} />
        </CollapsibleSection>
      )}
    </section>
  );
}
