/*
 * Creates a manhole from an address and an optional number. `filledFields` drops a blank number
 * before validation, and `createSchacht` sends the input along with a search that must recognise
 * the new record with or without a typed number. After saving, the page of the created manhole
 * replaces the form in the history.
 */
import { useNavigate, useParams } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { ManualSchachtInput } from '../../core/contracts/networkPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { Schacht } from '../../core/contracts/schacht.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CreationPage } from './CreationPage.tsx';
import { filledFields } from './filledFields.ts';

export function NewSchachtForm() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  const write = useServerWrite('plannedObject');
  // Only the address is needed to save. The key in `keptAs` contains the project, so forms of
  // different projects stay apart.
  const form = useVersionedForm({
    values: { address: '', number: '', note: '' },
    contract: filledFields(ManualSchachtInput),
    keptAs: `planned-schacht:${projectId}`,
    write,
    send: (input, then) => write.mutate(createSchacht(projectId, input), then),
    // The number may be empty, in which case the address serves as the name.
    nameOfCreated: ({ number, address }) => number || address,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'Schacht', id: readAnswer(Created, answer).id }),
    onSaved(answer) {
      const { id } = readAnswer(Created, answer);
      // Replacing the entry keeps the Back button from reopening a form whose manhole already
      // exists.
      navigate(`/projects/${projectId}/network-planning/created/schachts/${id}`, { replace: true });
    },
  });
  return (
    <CreationPage title="manualPlanning.actions.newSchacht" list="muffen">
      <VersionedForm form={form}>
        <TextField
          label={t('address')}
          {...form.text('address')}
          required
          maxLength={500}
          autoComplete="off"
        />
        <TextField
          label={t('manualPlanning.realShaftNumber')}
          hint={t('manualPlanning.internalShaft')}
          {...form.text('number')}
          maxLength={100}
          autoComplete="off"
        />
        <label>
          {t('description')}
          <TextArea {...form.text('note')} rows={2} maxLength={4000} />
        </label>
      </VersionedForm>
    </CreationPage>
  );
}

/**
 * Limited to the fields that the search uses, so a row is accepted whatever its other fields
 * contain.
 */
const FoundSchacht = Schacht.pick({ id: true, number: true, address: true });

/** If the answer is lost, searches for the new manhole. It has an internal number if the user typed none. */
function createSchacht(projectId: string, input: ManualSchachtInput) {
  const { number, address } = input;
  // A number of only spaces never gets here, because `filledFields` omits it. The search then uses
  // the address.
  const path = apiPath`/projects/${projectId}/schachts?search=${number ?? address}`;
  // The address must match in both cases. Without a typed number, only rows with an internal
  // number qualify: for `Erlenweg 1`, a row `INTERNAL-1` matches, while `S1` at the same address
  // belongs to a manhole that somebody numbered.
  const search = searchCreatedIn(
    queryKeys.schachts(projectId, path),
    path,
    FoundSchacht,
    (row) => row.address === address && (number ? row.number === number : row.number.startsWith('INTERNAL-')),
  );
  return serverWrite<ManualSchachtInput>(
    'POST',
    apiPath`/projects/${projectId}/manual/schachts`,
    input,
    search,
  );
}
