import { useId } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { type DecimalLimits, formatReading, readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { RecordForm } from '../../editing/RecordForm.tsx';
import { useProjectWrite } from '../../editing/useProjectWrite.ts';
import { useRecordFields } from '../../editing/useRecordFields.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KVZ_FIGURES } from './kvzFigures.ts';
import { kvzPath } from './kvzPath.ts';

const LENGTH_LIMITS: DecimalLimits = { min: 0, max: 10_000_000 };

interface Props {
  readonly kvz: KvzDetail;
  readonly onSaved: () => void;
  readonly onCancel: () => void;
}

export function KvzLengthForm({ kvz, onSaved, onCancel }: Props) {
  const { t, locale } = useTexts();
  const write = useProjectWrite(KVZ_FIGURES);
  const { fields, version, isEdited, change, startOver } = useRecordFields(
    { length: formatReading(kvz.cableLength, locale) },
    kvz.lengthVersion,
  );
  const cableLength = readDecimal(fields.length, LENGTH_LIMITS);
  useDirtyFlag(useId(), isEdited);

  function save() {
    if (cableLength === 'invalid') return;
    write.mutate(
      { path: joinPaths(kvzPath(kvz), apiPath`/length`), method: 'PATCH', body: { cableLength, version } },
      { onSuccess: onSaved },
    );
  }

  return (
    <RecordForm
      write={write}
      isEdited={isEdited}
      canSave={cableLength !== 'invalid'}
      onSubmit={save}
      onReload={startOver}
      onCancel={onCancel}
    >
      <DecimalField
        label={t('cableLength')}
        value={fields.length}
        onChange={(length) => change({ length })}
        limits={LENGTH_LIMITS}
      />
    </RecordForm>
  );
}
