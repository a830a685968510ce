/*
 * Creates a closure together with its place, which is either a manhole picked from the project or
 * the typed data of a new one. `schachtId` in the form's values switches between the two: it
 * decides which fields can be edited, what `tellPlace` adds to the input and how `createMuffe`
 * recognises a stored closure. The manhole's record is loaded by a query, and `tellPlace` reads it
 * from the shared query cache during validation.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useNavigate, useParams } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { ListedMuffe, ManualMuffeInput } from '../../core/contracts/networkPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import type { Schacht } from '../../core/contracts/schacht.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { schachtQuery } from '../../objects/schacht/schachtQueries.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CreationPage } from './CreationPage.tsx';
import { filledFields } from './filledFields.ts';

/** Creates a closure in an existing or a new manhole. */
export function NewMuffeScreen() {
  const { t } = useTexts();
  const navigate = useNavigate();
  const { id: projectId = '' } = useParams();
  const cache = useQueryClient();
  /** If an existing manhole is selected, its address replaces the typed data of a new one. */
  function tellPlace(fields: { readonly schachtId?: string }) {
    // With no manhole selected, `filledFields` spreads `undefined`, which adds nothing, and the
    // typed data stays.
    if (!fields.schachtId) return undefined;
    // Validation runs synchronously and can't wait for a request, so it reads what the query below
    // has loaded under the same key. Saving is held back until that data is there; otherwise the
    // address would be undefined here.
    const known = cache.getQueryData<Schacht>(schachtQuery(projectId, fields.schachtId).queryKey);
    // These entries are spread after the typed ones and override them. If the user typed `S7` and
    // then selected a manhole, the undefined number removes `S7` from the JSON body.
    return { address: known?.address, schachtNumber: undefined, schachtNote: null };
  }
  const write = useServerWrite('plannedObject');
  // `schachtId` is part of the form's values, not separate state, so validation sees it along with
  // the other fields. The empty string means that no manhole is selected.
  const form = useVersionedForm({
    values: { designation: 'M1', address: '', schachtNumber: '', schachtNote: '', note: '', schachtId: '' },
    contract: filledFields(ManualMuffeInput, tellPlace),
    keptAs: `planned-muffe:${projectId}`,
    write,
    send: (input, then) => write.mutate(createMuffe(projectId, input), then),
    nameOfCreated: ({ designation }) => designation,
    pathOfCreated: (answer) => objectRoute(projectId, { kind: 'Muffe', id: readAnswer(Created, answer).id }),
    onSaved(answer) {
      const { id } = readAnswer(Created, answer);
      navigate(`/projects/${projectId}/network-planning/created/muffen/${id}`, { replace: true });
    },
  });
  const { schachtId } = form.values;
  // While this is true, the address is read-only, the manhole's number and note are disabled, and
  // saving waits for the manhole's data.
  const isKnown = schachtId !== '';
  // `none` only fills the query key while nothing is selected. `enabled` keeps a request for it
  // from being sent.
  const schacht = useQuery({ ...schachtQuery(projectId, schachtId || 'none'), enabled: isKnown });
  /** Props of a manhole's field. If an existing manhole is selected, shows `known` instead of the typed text. */
  const ofSchacht = (name: 'address' | 'schachtNumber' | 'schachtNote', known = '') => ({
    ...form.text(name),
    ...(isKnown && { value: known }),
  });

  return (
    <CreationPage title="network.newMuffe" list="muffen">
      <VersionedForm form={form} canSave={!isKnown || schacht.data !== undefined}>
        <CollapsibleSection title={t('manualPlanning.existingShaft')} onDemand>
          <RemoteObjectPicker
            projectId={projectId}
            kind="Schacht"
            title={t('network.schachtNumber')}
            value={schachtId}
            onChange={(id) => form.change({ schachtId: id ?? '' })}
          />
          {isKnown && <QueryState query={schacht} />}
        </CollapsibleSection>
        <TextField
          label={t('address')}
          {...ofSchacht('address', schacht.data?.address)}
          required
          readOnly={isKnown}
          maxLength={500}
          autoComplete="off"
        />
        <TextField
          label={t('manualPlanning.realShaftNumber')}
          {...ofSchacht('schachtNumber')}
          disabled={isKnown}
          maxLength={100}
          autoComplete="off"
        />
        <TextField
          label={t('network.designation')}
          {...form.text('designation')}
          required
          maxLength={100}
          autoComplete="off"
        />
        <CollapsibleSection title={t('planningFlow.more')}>
          <label>
            {t('simplePlanning.shaftNote')}
            <TextArea {...ofSchacht('schachtNote')} disabled={isKnown} rows={2} maxLength={4000} />
          </label>
          <label>
            {t('description')}
            <TextArea {...form.text('note')} rows={2} maxLength={4000} />
          </label>
        </CollapsibleSection>
      </VersionedForm>
    </CreationPage>
  );
}

/**
 * Requires the manhole's id in each row, because the match for a selected manhole compares it.
 */
const FoundMuffe = ListedMuffe.extend({ schachtId: uuid });

/** If the answer is lost, searches for the new closure, so that a retry doesn't create a second one. */
function createMuffe(projectId: string, input: ManualMuffeInput) {
  const { designation, address, schachtId, schachtNumber } = input;
  // Searches by the number if one was typed, otherwise by the address. For `S1` at `Erlenweg 5`
  // the term is `S1`, which also finds the closure if the manhole `S1` is recorded at `Erlenweg
  // 1`. For a selected manhole the number is undefined, so its address is the term.
  const path = apiPath`/projects/${projectId}/muffen?search=${schachtNumber ?? address}`;
  // The designation must match first, as one manhole can hold several closures. The place is then
  // compared by the most specific data available: the selected id, then the typed number, then the
  // address.
  const search = searchCreatedIn(queryKeys.targets('MUFFE', projectId, path), path, FoundMuffe, (row) => {
    if (row.designation !== designation) return false;
    // Decides by the id alone, because two manholes can share an address.
    if (schachtId) return row.schachtId === schachtId;
    // Ignores the address: the number may belong to an existing manhole with another address.
    return schachtNumber ? row.schacht.number === schachtNumber : row.schacht.address === address;
  });
  return serverWrite<ManualMuffeInput>('POST', apiPath`/projects/${projectId}/manual/muffen`, input, search);
}
