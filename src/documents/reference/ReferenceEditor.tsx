import { useQuery } from '@tanstack/react-query';
import { Plus, X } from 'lucide-react';
import { useContext } from 'react';
import {
  REFERENCE_ISSUE_CODES,
  REFERENCE_OBJECT_TYPES,
  type ReferenceList,
  type ReferenceRecord,
} from '../../core/contracts/referenceData.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { isStaleWrite, useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { PlacedRectangle } from '../viewer/PageRegion.ts';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import {
  beginReference,
  type FieldRow,
  isReferenceComplete,
  numberLimits,
  offerFields,
  referenceContract,
} from './referenceForm.ts';
import {
  allReferencesQuery,
  createReference,
  type DocumentPlace,
  updateReference,
} from './referenceQueries.ts';

interface Props {
  readonly place: DocumentPlace;
  readonly list: ReferenceList;
  /** Undefined for a new item. */
  readonly record: ReferenceRecord | undefined;
  /** The area of the page that the item is about. */
  readonly region: PlacedRectangle;
  /** Whether the user has drawn another area since the form was opened. */
  readonly isRedrawn: boolean;
  readonly objectType: string;
  readonly runId: string | undefined;
  readonly onSource: (region: PlacedRectangle) => void;
  readonly onClose: () => void;
}

/**
 * Edits an item of the reference data: an object that a user has read on the page, an area in which all objects are
 * recorded, or a mistake of an analysis.
 */
export function ReferenceEditor(props: Props) {
  const { place, list, region, isRedrawn, objectType, runId, onSource, onClose } = props;
  const { t, locale } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const heading = useFocusOnMount<HTMLHeadingElement>();
  const write = useServerWrite('reference');
  // After a colleague's change, the filtered list may not contain the item any more. So all items are fetched.
  const all = useQuery({ ...allReferencesQuery(place, list), enabled: isStaleWrite(write.error) });
  const found = all.data?.find(({ id }) => id === props.record?.id);
  // The cached list can be older than `record`, since searches for lost writes fetch it, too.
  const record = found && props.record && found.version > props.record.version ? found : props.record;

  const form = useVersionedForm({
    values: beginReference({ list, record, objectType, locale }),
    version: record?.version,
    contract: referenceContract({ list, region, jobId: runId, record }),
    keptAs: `reference:${place.documentId}/${list}/${record?.id ?? 'new'}`,
    write,
    send: (input, then) =>
      write.mutate(
        record ? updateReference(place, list, record, input) : createReference(place, list, input),
        then,
      ),
    nameOfCreated: ({ designation, note, observed }) => designation || note || observed,
    onSaved: onClose,
  });
  const { values } = form;
  const isEdited = form.isEdited || isRedrawn;
  const decisions =
    list === 'records'
      ? ([
          ['reference.confirm', 'CONFIRMED'],
          ['reference.reject', 'REJECTED'],
        ] as const)
      : list === 'issues'
        ? ([['reference.fixed', 'FIXED']] as const)
        : [];

  return (
    <section className="panel stack reference-editor">
      <div className="heading">
        <h2 ref={heading} tabIndex={-1}>
          {t(record ? 'reference.edit' : 'reference.create')}
        </h2>
        <ShowSourceButton pageNumber={region.pageNumber} onClick={() => onSource(region)} />
      </div>
      <VersionedForm
        form={{ ...form, key: 'reference', isEdited }}
        keepsInputOnCancel
        canSave={isReferenceComplete(list, values)}
        onCancel={() => askBefore(onClose, isEdited)}
      >
        {list !== 'issues' && (
          <label>
            {t('reference.objectType')}
            <select
              {...form.text('objectType')}
              onChange={({ target }) =>
                form.change({ objectType: target.value, metricScope: 'FIELD_RECORDS' })
              }
            >
              {REFERENCE_OBJECT_TYPES.map((type) => (
                <option key={type} value={type}>
                  {t(`reference.types.${type}`)}
                </option>
              ))}
            </select>
          </label>
        )}
        {list === 'records' && (
          <>
            <TextField
              label={t('reference.designation')}
              {...form.text('designation')}
              required
              maxLength={200}
            />
            <label>
              {t('reference.rawValue')}
              <TextArea {...form.text('rawValue')} required rows={2} maxLength={4000} />
            </label>
            <ConfirmedFields
              objectType={values.objectType}
              rows={values.rows}
              onChange={(rows) => form.change({ rows })}
            />
            <TextField label={t('reference.related')} {...form.text('related')} />
            <TextField label={t('reference.source')} {...form.text('source')} required maxLength={4000} />
          </>
        )}
        {list === 'coverage' && (
          <>
            {values.objectType === 'Evs' && (
              <label>
                {t('reference.metricScope')}
                <select {...form.text('metricScope')}>
                  <option value="FIELD_RECORDS">{t('reference.fieldMetric')}</option>
                  <option value="UNIQUE_EVS_NUMBERS">{t('reference.uniqueEvsMetric')}</option>
                </select>
              </label>
            )}
            <label>
              {t('reference.note')}
              <TextArea {...form.text('note')} required rows={2} maxLength={4000} />
            </label>
            <label className="check">
              <input {...form.check('isExhaustive')} />
              <span>{t('reference.exhaustive')}</span>
            </label>
          </>
        )}
        {list === 'issues' && (
          <>
            <label>
              {t('reference.errorCode')}
              <select {...form.text('code')}>
                {REFERENCE_ISSUE_CODES.map((code) => (
                  <option key={code} value={code}>
                    {t(`reference.codes.${code}`)}
                  </option>
                ))}
              </select>
            </label>
            {(['observed', 'expected', 'reason', 'correction'] as const).map((name) => (
              <label key={name}>
                {t(`reference.${name}`)}
                <TextArea {...form.text(name)} required rows={2} maxLength={4000} />
              </label>
            ))}
          </>
        )}
      </VersionedForm>
      {decisions.length > 0 && (
        <div className="actions">
          {decisions.map(([text, status]) => (
            <RunButton key={status} isRunning={write.isPending} onClick={() => form.submitWith({ status })}>
              {t(text)}
            </RunButton>
          ))}
        </div>
      )}
    </section>
  );
}

interface FieldsProps {
  readonly objectType: string;
  readonly rows: readonly FieldRow[];
  readonly onChange: (rows: FieldRow[]) => void;
}

/** Inputs for the values that a user has confirmed. Each field can only be added once. */
function ConfirmedFields({ objectType, rows, onChange }: FieldsProps) {
  const { t, tFirst } = useTexts();
  const nameField = (field: string) => tFirst([`reference.fields.${field}`]) ?? field;
  const unused = offerFields(rows);
  const next = unused.find((field) => field === 'designation') ?? unused[0];
  const replace = (at: number, row: FieldRow) =>
    onChange(rows.map((former, index) => (index === at ? row : former)));
  return (
    <fieldset className="confirmed-fields">
      <legend>{t('reference.normalized')}</legend>
      {rows.map(({ field, typed }, index) => {
        const limits = numberLimits(objectType, field);
        const type = (text: string) => replace(index, { field, typed: text });
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a row stays the same when the user chooses another field
          <fieldset key={index} aria-label={nameField(field)}>
            <label>
              {t('reference.field')}
              <select value={field} onChange={({ target }) => replace(index, { field: target.value, typed })}>
                {offerFields(rows, field).map((offered) => (
                  <option key={offered} value={offered}>
                    {nameField(offered)}
                  </option>
                ))}
              </select>
            </label>
            {limits ? (
              <DecimalField label={t('reference.value')} value={typed} limits={limits} onChange={type} />
            ) : (
              <TextField
                label={t('reference.value')}
                value={typed}
                maxLength={4000}
                onChange={({ target }) => type(target.value)}
              />
            )}
            <IconButton
              icon={X}
              label={t('reference.removeField')}
              onPress={() => onChange(rows.filter((_, at) => at !== index))}
            />
          </fieldset>
        );
      })}
      {next && (
        <button type="button" onClick={() => onChange([...rows, { field: next, typed: '' }])}>
          <Plus size={20} aria-hidden />
          {t('reference.addField')}
        </button>
      )}
    </fieldset>
  );
}
