import { useQuery } from '@tanstack/react-query';
import {
  APPLICATION_ACTIONS,
  APPLICATION_FIELDS,
  type ApplicationItem,
  REFERENCE_KINDS,
} from '../../core/contracts/importApplication.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { ExtraMarkings } from '../../editing/cables/ExtraMarkings.tsx';
import { listExtraMarkings } from '../../editing/cables/listExtraMarkings.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { changeItem, describeChange, itemQuery, type SeenItem } from './changeItems.ts';
import { nameCandidate, nameItemField } from './describeValues.ts';
import { ImportFieldInput } from './ImportFieldInput.tsx';
import {
  emptyMarking,
  isNeededToCreate,
  itemContract,
  limitsOf,
  type TypedField,
  valuesOf,
} from './itemForm.ts';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly opened: SeenItem;
}

/** The form in which the user corrects an item, decides how it is imported, and confirms it. */
export function ItemReview({ work, opened }: Props) {
  const { projectId, path, names, reason } = work;
  const { t } = useTexts();
  const seen = useCurrentItem(work, opened);
  const { item } = seen;
  const { objectType: kind } = item;
  const write = useServerWrite('importApplication', {
    send: (sent, post) => changeItem(sent, post, path, seen),
    onAnswer: reason.markUsed,
  });
  const limits = limitsOf(kind);
  const form = useVersionedForm({
    values: valuesOf(item, reason.text),
    numbers: limits,
    version: seen.version,
    contract: itemContract(item),
    keptAs: `import-item:${item.id}`,
    write,
    send(body, then) {
      work.dropPreview();
      write.mutate(describeChange(work, item, body), then);
    },
    onSaved: work.endReview,
  });
  const { values } = form;

  function inputOf(name: TypedField) {
    const { value, isInvalid, onChange } = form.number(name);
    return (
      <ImportFieldInput
        key={name}
        name={name}
        label={nameItemField(name)}
        projectId={projectId}
        value={value}
        isInvalid={isInvalid}
        onChange={onChange}
        required={isNeededToCreate(kind, name)}
        limits={limits[name]}
        allowedKinds={REFERENCE_KINDS[name]}
        choices={names.choices}
        onLabel={work.rememberName}
      />
    );
  }

  const ductCount = limits.ductCount ? readDecimal(values.ductCount, limits.ductCount) : null;
  return (
    <section aria-label={t('importApplication.review')}>
      <VersionedForm
        form={form}
        keepsInputOnCancel
        saveLabel={t('importApplication.confirmItem')}
        onCancel={() => work.review(null)}
      >
        {(APPLICATION_FIELDS[kind] ?? []).map((name) =>
          name !== 'extraMarkings' ? (
            inputOf(name)
          ) : (
            <ExtraMarkings
              key={name}
              markings={listExtraMarkings(Number(ductCount) || 0, values.markings, emptyMarking)}
              nameDuct={(duct) => `${t('reziz.duct')} ${duct}`}
              isChecked={form.problem !== undefined}
              onChange={({ duct, ...marking }) =>
                form.change({ markings: { ...values.markings, [duct]: marking } })
              }
            />
          ),
        )}
        <label>
          {t('importApplication.action')}
          <select {...form.text('action')}>
            {APPLICATION_ACTIONS.map(
              (action) =>
                (action !== 'UPDATE_DRAFT' || item.canUpdateDraft) && (
                  <option key={action} value={action}>
                    {t(`importApplication.actions.${action}`)}
                  </option>
                ),
            )}
          </select>
        </label>
        {values.action === 'LINK_EXISTING' && (
          <TargetField
            projectId={projectId}
            item={item}
            value={values.targetId}
            isInvalid={form.text('targetId')['aria-invalid']}
            onChange={(targetId) => form.change({ targetId })}
          />
        )}
        <label>
          {t('topology.comment')}
          <TextArea
            aria-invalid={form.text('reason')['aria-invalid']}
            value={reason.text}
            required
            rows={2}
            maxLength={4000}
            onChange={({ target }) => reason.type(target.value)}
          />
        </label>
      </VersionedForm>
    </section>
  );
}

/** Returns the current state of the item, even if it has left the list in which it was opened. */
function useCurrentItem(work: ImportWork, opened: SeenItem): SeenItem {
  const { data } = useQuery({ ...itemQuery(work, opened.item), initialData: opened });
  return data && data.version >= opened.version ? data : opened;
}

interface TargetProps {
  readonly projectId: string;
  readonly item: ApplicationItem;
  readonly value: string;
  readonly isInvalid: boolean;
  readonly onChange: (id: string) => void;
}

/**
 * Chooses the existing object that the item is linked to. Reserves and continuities can't be searched, so the user
 * chooses from the candidates that the server suggests.
 */
function TargetField({ projectId, item, value, isInvalid, onChange }: TargetProps) {
  const { t } = useTexts();
  const kind = item.targetType ?? item.objectType;
  if (kind !== 'SpliceReserve' && kind !== 'CableContinuity') {
    return (
      <RemoteObjectPicker
        projectId={projectId}
        kind={kind}
        title={t('documents.targetObject')}
        value={value}
        onChange={(id) => onChange(id ?? '')}
        required
      />
    );
  }
  return (
    <label>
      {t('documents.targetObject')}
      <select
        value={value}
        required
        aria-invalid={isInvalid}
        onChange={({ target }) => onChange(target.value)}
      >
        <option value="">{t('topology.choose')}</option>
        {item.candidates.map((candidate) => (
          <option key={candidate.id} value={candidate.id}>
            {nameCandidate(candidate)}
          </option>
        ))}
      </select>
    </label>
  );
}
