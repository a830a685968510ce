import { useNavigate } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { Muffe, MuffeInput } from '../../core/contracts/muffe.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { Schacht } from '../../core/contracts/schacht.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly schacht: Schacht;
  readonly onCancel: () => void;
}

/** Creates a closure in a manhole, and opens its page. */
export function NewMuffeForm({ schacht, onCancel }: Props) {
  const { t } = useTexts();
  const navigate = useNavigate();
  const write = useServerWrite('network');
  const pathOfMuffe = (answer: unknown) =>
    objectPath(schacht.projectId, 'Muffe', readAnswer(Created, answer).id);
  const form = useVersionedForm({
    values: { designation: '' },
    contract: MuffeInput,
    keptAs: `muffe-form:${schacht.projectId}/${schacht.id}`,
    write,
    send: (body, then) => write.mutate(createMuffe(schacht, body), then),
    onSaved: (answer) => navigate(pathOfMuffe(answer)),
    nameOfCreated: ({ designation }) => designation,
    pathOfCreated: pathOfMuffe,
  });
  return (
    <VersionedForm form={form} saveLabel={t('network.newMuffe')} onCancel={onCancel}>
      <TextField
        label={t('network.designation')}
        {...form.text('designation')}
        required
        maxLength={100}
        autoComplete="off"
      />
    </VersionedForm>
  );
}

const FoundMuffe = Muffe.pick({ id: true, schachtId: true, designation: true });

function createMuffe({ projectId, id: schachtId }: Schacht, input: MuffeInput) {
  const path = apiPath`/projects/${projectId}/schachts/${schachtId}/muffen`;
  const { designation } = input;
  const search = searchCreatedIn(
    queryKeys.targets('MUFFE', projectId, `new ${designation}`),
    apiPath`/projects/${projectId}/muffen?search=${designation}`,
    FoundMuffe,
    (row) => row.schachtId === schachtId && row.designation === designation,
  );
  return serverWrite<MuffeInput>('POST', path, input, search);
}
