import { useQuery } from '@tanstack/react-query';
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { ENTITY_KINDS, IMPORT_ENTRY_KINDS } from '../../core/contracts/enumerations.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { SELECTION_TYPES, SourceRegion } from '../../core/contracts/sourceRegions.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { regionPath, sourceLink } from '../documentPaths.ts';
import { SourceFieldsForm } from '../draft/SourceFieldsForm.tsx';
import {
  beginRegion,
  changeRegionAction,
  createRegion,
  type EditedRegion,
  isEntityKind,
  isEntryKind,
  isRegionComplete,
  RegionForm,
  updateRegion,
} from './regionForm.ts';
import { regionQuery } from './regionQueries.ts';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly edited: EditedRegion;
  /** Whether the form is hidden while the user draws a new area for the region. Its input is kept. */
  readonly isAway: boolean;
  readonly onDone: () => void;
  readonly onCancel: () => void;
  readonly onRedraw: () => void;
  readonly onDeleted: () => void;
}

const actionTexts = {
  REGION: 'documents.keepRegion',
  LINK: 'documents.linkExisting',
  DRAFT: 'documents.newDraft',
} as const;

/** The form that describes a region, and links it to the object that it documents. */
export function RegionEditor(props: Props) {
  const { projectId, documentId, edited, isAway, onDone, onCancel, onRedraw, onDeleted } = props;
  const { t, tFirst } = useTexts();
  const place = { projectId, documentId };
  const region = useCurrentRegion(props);
  const rectangle = edited.region ? (edited.drawn ?? region ?? edited.region) : edited.drawn;
  const heading = useFocusOnChange<HTMLHeadingElement>(JSON.stringify([isAway, edited.drawn]));
  useFocusOnMount(heading);

  const write = useServerWrite('document');
  const form = useVersionedForm({
    values: beginRegion(region),
    version: region?.version,
    contract: RegionForm,
    keptAs: `pdf-region:${documentId}/${region?.id ?? 'new'}`,
    write,
    send: (body, then) =>
      write.mutate(
        region ? updateRegion(place, region, rectangle, body) : createRegion(place, rectangle, body),
        then,
      ),
    onSaved: onDone,
    // A region without a description is named after its type.
    nameOfCreated: ({ note, selectionType }) => note || tFirst([`documents.selectionTypes.${selectionType}`]),
    pathOfCreated: (answer) =>
      sourceLink(projectId, documentId, rectangle.pageNumber, readAnswer(SourceRegion, answer).id),
  });
  const { action, objectType, objectId, fields } = form.values;
  const kinds = action === 'DRAFT' ? IMPORT_ENTRY_KINDS : ENTITY_KINDS;
  const { x, y, width, height } = rectangle;

  return (
    <div hidden={isAway}>
      <section className="panel">
        <h2 ref={heading} tabIndex={-1}>
          {t(region ? 'documents.editRegion' : 'documents.newRegion')}
        </h2>
        <p className="soft">
          {[
            t('documents.pageNumber', { page: rectangle.pageNumber }),
            ...Object.entries({ x, y, width, height }).map(([name, share]) => `${name}: ${share.toFixed(5)}`),
          ].join(' · ')}
        </p>
        <RepeatableForm
          form={{
            ...form,
            key: `pdf-region/${documentId}`,
            isEdited: form.isEdited || edited.drawn !== undefined,
          }}
          keepsInputOnCancel
          write={write}
          canSave={isRegionComplete(form.values)}
          onCancel={onCancel}
        >
          <label>
            {t('documents.selectionType')}
            <select {...form.text('selectionType')}>
              {SELECTION_TYPES.map((type) => (
                <option key={type} value={type}>
                  {t(`documents.selectionTypes.${type}`)}
                </option>
              ))}
            </select>
          </label>
          <label>
            {t('description')}
            <TextArea {...form.text('note')} rows={2} maxLength={4000} />
          </label>
          <label>
            {t('documents.regionAction')}
            <select
              {...form.text('action')}
              onChange={({ target }) => form.change(changeRegionAction(target.value, objectType))}
            >
              {(region ? (['REGION', 'LINK'] as const) : (['REGION', 'LINK', 'DRAFT'] as const)).map(
                (one) => (
                  <option key={one} value={one}>
                    {t(actionTexts[one])}
                  </option>
                ),
              )}
            </select>
          </label>
          {action !== 'REGION' && (
            <label>
              {t('documents.objectType')}
              <select
                {...form.text('objectType')}
                onChange={({ target }) => form.change({ objectType: target.value, objectId: '', fields: {} })}
              >
                {kinds.map((kind) => (
                  <option key={kind} value={kind}>
                    {tFirst([`editing.objects.${kind}`]) ?? kind}
                  </option>
                ))}
              </select>
            </label>
          )}
          {action === 'LINK' && isEntityKind(objectType) && (
            <RemoteObjectPicker
              projectId={projectId}
              kind={objectType}
              title={t('documents.targetObject')}
              value={objectId}
              onChange={(id) => form.change({ objectId: id ?? '' })}
              required
            />
          )}
          {action === 'DRAFT' && isEntryKind(objectType) && (
            <>
              <p className="soft">{t('documents.draftNotice')}</p>
              <SourceFieldsForm
                projectId={projectId}
                kind={objectType}
                fields={fields}
                onChange={(next) => form.change({ fields: next })}
              />
            </>
          )}
        </RepeatableForm>
        {region && (
          <div className="actions">
            <RunButton isRunning={write.isPending} onClick={onRedraw}>
              {t('documents.redraw')}
            </RunButton>
            <DeleteRegion
              isBusy={write.isPending}
              onConfirm={() =>
                write.mutate(
                  serverWrite<VersionInput>(
                    'DELETE',
                    regionPath(projectId, documentId, region.id),
                    { version: region.version },
                    'repeatable',
                  ),
                  {
                    onSuccess() {
                      form.discard();
                      onDeleted();
                    },
                  },
                )
              }
            />
          </div>
        )}
      </section>
    </div>
  );
}

/** Returns the region as it currently is on the server, so that the form sends the current version. */
function useCurrentRegion({ projectId, documentId, edited: { region } }: Props): SourceRegion | undefined {
  const { data } = useQuery({
    ...regionQuery(projectId, documentId, region?.id ?? 'none'),
    enabled: region !== undefined,
  });
  return data ?? region;
}

interface DeleteProps {
  readonly isBusy: boolean;
  readonly onConfirm: () => void;
}

function DeleteRegion({ isBusy, onConfirm }: DeleteProps) {
  const { t } = useTexts();
  const [isAsking, setIsAsking] = useState(false);
  return (
    <>
      <IconButton icon={Trash2} label={t('delete')} isRunning={isBusy} onPress={() => setIsAsking(true)} />
      {isAsking && (
        <ConfirmDialog
          title={t('delete')}
          onCancel={() => setIsAsking(false)}
          onConfirm={() => {
            setIsAsking(false);
            onConfirm();
          }}
        >
          <p>{t('documents.deleteRegionConfirm')}</p>
        </ConfirmDialog>
      )}
    </>
  );
}
