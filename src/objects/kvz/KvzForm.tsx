import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { type Kvz, KvzInput, KvzUpdateInput } from '../../core/contracts/kvz.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { kvzPath } from './kvzPath.ts';
import { searchNewKvz } from './searchNewKvz.ts';
import { kvzQuery } from './useKvz.ts';

interface Props {
  readonly projectId: string;
  /** The cabinet to change. Without it, the form creates one. */
  readonly kvz?: Kvz;
  readonly onSaved?: (kvzId: string) => void;
}

/** Number, address and position of a cabinet. */
export function KvzForm({ projectId, kvz, onSaved }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('project');
  const form = useVersionedForm({
    values: {
      number: kvz?.number ?? '',
      address: kvz?.address ?? '',
      latitude: kvz?.latitude ?? null,
      longitude: kvz?.longitude ?? null,
    },
    numbers: { latitude: { min: -90, max: 90 }, longitude: { min: -180, max: 180 } },
    inseparable: ['latitude', 'longitude'],
    version: kvz?.version,
    contract: kvz ? KvzUpdateInput : KvzInput,
    keptAs: `kvz-form:${projectId}/${kvz?.id ?? 'new'}`,
    write,
    send(body, then) {
      const path = kvz ? kvzPath(kvz) : apiPath`/projects/${projectId}/kvz`;
      const outcome = kvz ? searchChange(kvzQuery(kvz)) : searchNewKvz(projectId, body);
      write.mutate(serverWrite<KvzInput | KvzUpdateInput>(kvz ? 'PATCH' : 'POST', path, body, outcome), then);
    },
    onSaved: (answer) => onSaved?.(readAnswer(Created, answer).id),
    nameOfCreated: ({ number }) => number,
    pathOfCreated: (answer) => objectPath(projectId, 'Kvz', readAnswer(Created, answer).id),
  });
  return (
    <VersionedForm form={form}>
      <TextField label={t('number')} {...form.text('number')} required maxLength={100} autoComplete="off" />
      <TextField label={t('address')} {...form.text('address')} required maxLength={500} autoComplete="off" />
      <DecimalField label={t('latitude')} {...form.number('latitude')} />
      <DecimalField label={t('longitude')} {...form.number('longitude')} />
    </VersionedForm>
  );
}
