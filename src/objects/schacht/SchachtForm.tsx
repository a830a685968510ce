import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { Schacht, SchachtInput } from '../../core/contracts/schacht.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly onSaved: (schachtId: string) => void;
}

export function SchachtForm({ projectId, onSaved }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('network');
  const form = useVersionedForm({
    values: { number: '', address: '', latitude: null, longitude: null, note: '' },
    numbers: { latitude: { min: -90, max: 90 }, longitude: { min: -180, max: 180 } },
    inseparable: ['latitude', 'longitude'],
    contract: SchachtInput,
    keptAs: `schacht-form:${projectId}/new`,
    write,
    send: (body, then) => write.mutate(createSchacht(projectId, body), then),
    onSaved: (answer) => onSaved(readAnswer(Created, answer).id),
    nameOfCreated: ({ number, address }) => number || address,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'Schacht', id: readAnswer(Created, answer).id }),
  });
  return (
    <VersionedForm form={form}>
      <TextField
        label={t('network.schachtNumber')}
        {...form.text('number')}
        required
        maxLength={100}
        autoComplete="off"
      />
      <TextField label={t('address')} {...form.text('address')} required maxLength={500} autoComplete="off" />
      <DecimalField label={t('latitude')} {...form.number('latitude')} />
      <DecimalField label={t('longitude')} {...form.number('longitude')} />
      <label>
        {t('network.schachtNote')}
        <TextArea {...form.text('note')} rows={3} maxLength={4000} />
      </label>
    </VersionedForm>
  );
}

const FoundSchacht = Schacht.pick({ id: true, number: true, address: true });

function createSchacht(projectId: string, input: SchachtInput) {
  const path = apiPath`/projects/${projectId}/schachts`;
  const { number, address } = input;
  const found = withQuery(path, { search: number });
  const search = searchCreatedIn(
    queryKeys.schachts(projectId, found),
    found,
    FoundSchacht,
    (row) => row.number === number && row.address === address,
  );
  return serverWrite<SchachtInput>('POST', path, input, search);
}
