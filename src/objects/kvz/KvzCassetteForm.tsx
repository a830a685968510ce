import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { KvzCassettesInput, type KvzDetail } from '../../core/contracts/kvz.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KVZ_FIGURES } from './kvzFigures.ts';
import { kvzPath } from './kvzPath.ts';
import { kvzQuery } from './useKvz.ts';

const COUNT_LIMITS: DecimalLimits = { min: 0, max: 10_000, places: 0 };

/** How many cassettes are planned for a cabinet, and how many are installed. */
export function KvzCassetteForm({ kvz }: { readonly kvz: KvzDetail }) {
  const { t } = useTexts();
  const { plannedCassettes, installedCassettes } = kvz;
  const write = useServerWrite('cabinetCassettes', { name: KVZ_FIGURES });
  const form = useVersionedForm({
    values: { plannedCassettes, installedCassettes },
    numbers: { plannedCassettes: COUNT_LIMITS, installedCassettes: COUNT_LIMITS },
    version: kvz.cassetteVersion,
    contract: KvzCassettesInput,
    keptAs: `kvz-cassettes:${kvz.projectId}/${kvz.id}`,
    write,
    send(body, then) {
      const path = joinPaths(kvzPath(kvz), apiPath`/cassettes`);
      write.mutate(serverWrite<KvzCassettesInput>('PATCH', path, body, searchChange(kvzQuery(kvz))), then);
    },
  });
  return (
    <VersionedForm form={form}>
      <DecimalField label={t('plannedCassettes')} {...form.number('plannedCassettes')} required />
      <DecimalField label={t('installedCassettes')} {...form.number('installedCassettes')} required />
    </VersionedForm>
  );
}
