/*
 * Collects the data of a new cabinet and creates it with a single POST. The form validates its
 * values through `filledFields`, and `createKvz` turns the result into a request that carries a
 * search for an already stored cabinet. After saving, the user continues with the cables of the
 * new cabinet.
 */
import { useNavigate, useParams } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { ManualKvzInput } from '../../core/contracts/networkPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { searchNewKvz } from '../../objects/kvz/searchNewKvz.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CreationPage } from './CreationPage.tsx';
import { filledFields } from './filledFields.ts';

export function NewKvzScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  // The form must get the same mutation that `send` starts. With a second `useServerWrite` call it
  // would be given one that never runs.
  const write = useServerWrite('plannedObject');
  // The planned cassettes start at 10 and must be a whole number from 0 to 10,000. The field is
  // required although it sits in a collapsible section, so an emptied value there blocks saving.
  const form = useVersionedForm({
    values: { number: '', address: '', plannedCassettes: 10, note: '' },
    numbers: { plannedCassettes: { min: 0, max: 10_000, places: 0 } },
    contract: filledFields(ManualKvzInput),
    keptAs: `planned-kvz:${projectId}`,
    write,
    send: (input, then) => write.mutate(createKvz(projectId, input), then),
    nameOfCreated: ({ number }) => number,
    pathOfCreated: (answer) => objectRoute(projectId, { kind: 'Kvz', id: readAnswer(Created, answer).id }),
    onSaved(answer) {
      // The new id exists only in the server's answer, so the answer is checked against `Created`
      // before the id goes into the path.
      const { id } = readAnswer(Created, answer);
      navigate(`/projects/${projectId}/network-planning/kvz/${id}/cables`, { replace: true });
    },
  });
  return (
    <CreationPage title="newKvz" list="kvz">
      <VersionedForm form={form}>
        <TextField label={t('number')} {...form.text('number')} required maxLength={100} autoComplete="off" />
        <TextField
          label={t('address')}
          {...form.text('address')}
          required
          maxLength={500}
          autoComplete="off"
        />
        <CollapsibleSection title={t('planningFlow.more')}>
          <DecimalField label={t('plannedCassettes')} {...form.number('plannedCassettes')} required />
          <label>
            {t('description')}
            <TextArea {...form.text('note')} rows={2} maxLength={4000} />
          </label>
          <p className="soft">{t('manualPlanning.kvzNext')}</p>
        </CollapsibleSection>
      </VersionedForm>
    </CreationPage>
  );
}

/**
 * The last argument tells how to find the cabinet if the POST succeeds but its answer is lost. It
 * is built from the same input as the request, so it looks for the values that were sent, even if
 * the user has edited the form since.
 */
function createKvz(projectId: string, input: ManualKvzInput) {
  const path = apiPath`/projects/${projectId}/manual/kvz`;
  return serverWrite<ManualKvzInput>('POST', path, input, searchNewKvz(projectId, input));
}
