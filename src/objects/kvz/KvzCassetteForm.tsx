import { useId, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { KvzCassettesInput, type KvzDetail } from '../../core/contracts/kvz.ts';
import { type DecimalLimits, readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { RecordForm } from '../../editing/RecordForm.tsx';
import { useProjectWrite } from '../../editing/useProjectWrite.ts';
import { useRecordFields } from '../../editing/useRecordFields.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KVZ_FIGURES } from './kvzFigures.ts';
import { kvzPath } from './kvzPath.ts';

const COUNT_LIMITS: DecimalLimits = { min: 0, max: 10_000, places: 0 };

/** How many cassettes go into a cabinet, and how many are in. */
export function KvzCassetteForm({ kvz }: { readonly kvz: KvzDetail }) {
  const { t } = useTexts();
  const write = useProjectWrite(KVZ_FIGURES);
  const { fields, version, isEdited, change, startOver } = useRecordFields(
    { planned: String(kvz.plannedCassettes), installed: String(kvz.installedCassettes) },
    kvz.cassetteVersion,
  );
  const [wasSent, setWasSent] = useState(false);
  const plannedCassettes = readDecimal(fields.planned, COUNT_LIMITS);
  const installedCassettes = readDecimal(fields.installed, COUNT_LIMITS);
  const counts = KvzCassettesInput.safeParse({ plannedCassettes, installedCassettes, version });
  useDirtyFlag(useId(), isEdited);

  function save() {
    setWasSent(true);
    if (!counts.success) return;
    write.mutate(
      { path: joinPaths(kvzPath(kvz), apiPath`/cassettes`), method: 'PATCH', body: counts.data },
      { onSuccess: startOver },
    );
  }

  return (
    <RecordForm
      write={write}
      isEdited={isEdited}
      isInvalid={wasSent && !counts.success}
      canSave={plannedCassettes !== 'invalid' && installedCassettes !== 'invalid'}
      onSubmit={save}
      onReload={startOver}
    >
      <DecimalField
        label={t('plannedCassettes')}
        value={fields.planned}
        onChange={(planned) => change({ planned })}
        limits={COUNT_LIMITS}
        required
      />
      <DecimalField
        label={t('installedCassettes')}
        value={fields.installed}
        onChange={(installed) => change({ installed })}
        limits={COUNT_LIMITS}
        required
      />
    </RecordForm>
  );
}
