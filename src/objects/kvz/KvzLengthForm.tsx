import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { KvzCableLengthInput, type KvzDetail } from '../../core/contracts/kvz.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KVZ_FIGURES } from './kvzFigures.ts';
import { kvzPath } from './kvzPath.ts';
import { kvzQuery } from './useKvz.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly onSaved: () => void;
  readonly onCancel: () => void;
}

export function KvzLengthForm({ kvz, onSaved, onCancel }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('project', { name: KVZ_FIGURES });
  const form = useVersionedForm({
    values: { cableLength: kvz.cableLength },
    numbers: { cableLength: { min: 0, max: 10_000_000, inMetres: true } },
    version: kvz.lengthVersion,
    contract: KvzCableLengthInput,
    keptAs: `kvz-length:${kvz.projectId}/${kvz.id}`,
    write,
    send(body, then) {
      const path = joinPaths(kvzPath(kvz), apiPath`/length`);
      write.mutate(serverWrite<KvzCableLengthInput>('PATCH', path, body, searchChange(kvzQuery(kvz))), then);
    },
    onSaved,
  });
  return (
    <VersionedForm form={form} onCancel={onCancel}>
      <DecimalField label={t('cableLength')} {...form.number('cableLength')} />
    </VersionedForm>
  );
}
