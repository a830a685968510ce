import { useQuery, useQueryClient } from '@tanstack/react-query';
import { X } from 'lucide-react';
import { useContext, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Link } from 'react-router';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { IMPORT_ENTRY_KINDS, PROPOSED_ACTIONS } from '../../core/contracts/enumerations.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import { EntryComparison, type EntryReviewInput, ImportEntry } from '../../core/contracts/importEntries.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useFocusOnStart } from '../../core/ui/useFocusOnStart.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { isStaleWrite, useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { ActivityHistory } from '../../editing/history/ActivityHistory.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { isReason } from '../../editing/reason/isReason.ts';
import { ReasonField } from '../../editing/reason/ReasonField.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { sourceLink } from '../documentPaths.ts';
import { SavingBar } from '../SavingBar.tsx';
import { ComparedObjects } from './ComparedObjects.tsx';
import { titleEntry } from './entryFields.ts';
import { EntryForm, lacksTarget, newProposal, type Proposal, readProposal } from './entryForm.ts';
import { createEntry, entryPath, entryQuery, updateEntry } from './importEntries.ts';
import { SourceFieldsForm } from './SourceFieldsForm.tsx';
import './draft.css';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly revisionId: string;
  /** None for a new one. */
  readonly entry: ImportEntry | null;
  readonly onClose: () => void;
}

/**
 * Types, compares and reviews one entry of an import draft. A new one stays open once it is saved. It reads the entry by
 * itself, so that it knows the current version wherever it stands.
 */
export function EntryEditor({ projectId, documentId, revisionId, entry, onClose }: Props) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const { askBefore } = useContext(LeaveGuardContext);
  const place = { projectId, revisionId };
  const heading = useFocusOnStart<HTMLHeadingElement>();
  const [createdId, setCreatedId] = useState<string>();
  // What is typed while a new one is being saved stays with it.
  const [keptId, setKeptId] = useState(entry?.id ?? 'new');
  const id = entry?.id ?? createdId;
  const query = useQuery({ ...entryQuery(place, id ?? 'new'), enabled: id !== undefined });
  const held = query.data ?? entry;

  const save = useServerWrite('document');
  const compare = useServerWrite('document');
  const decide = useServerWrite('document');
  const isBusy = save.isPending || compare.isPending || decide.isPending;
  const [reason, setReason, endReason] = useKeptInput(
    `import-entry-reason:${revisionId}/${id ?? 'new'}`,
    () => '',
    Boolean,
  );
  const [compared, setCompared] = useState<EntryComparison>();

  const form = useVersionedForm({
    values: { proposal: held ? readProposal(held) : newProposal },
    version: held?.version,
    contract: EntryForm,
    keptAs: `import-entry:${revisionId}/${keptId}`,
    write: save,
    send: ({ version = 0, proposal }, then) => {
      const { objectType, ...changes } = proposal;
      const write = held
        ? updateEntry(place, held.id, { version, ...changes })
        : createEntry(place, { objectType, ...changes, regionIds: [] });
      save.mutate(write, {
        ...then,
        onStored(answer) {
          then.onStored?.(answer);
          hold(ImportEntry.parse(answer));
        },
      });
    },
    onSaved: (answer) => setKeptId(ImportEntry.parse(answer).id),
  });
  const isEdited = useRef(false);
  isEdited.current = form.isEdited;
  const { proposal } = form.values;
  const change = (changes: Partial<Proposal>) => form.change({ proposal: { ...proposal, ...changes } });

  const key = `import-entry/${id ?? 'new'}`;
  const isUnsaved = form.isEdited || reason !== '';
  /** It belongs to the very state that was compared. */
  const comparison =
    !form.isEdited && compared?.entry.version === held?.version ? compared?.comparison : undefined;
  const isOutdated = isStaleWrite(decide.error);
  const canDecide = !form.isEdited && !isOutdated && isReason(reason);

  /** What the confirmation still waits for. */
  function missingStep() {
    if (form.isEdited) return t('documents.saveFirst');
    return comparison ? undefined : t('documents.compareFirst');
  }

  /** The answer of a write is newer than what was read before it, also when nothing can be read after it. */
  function hold(answer: ImportEntry) {
    const { queryKey } = entryQuery(place, answer.id);
    cache.setQueryData<ImportEntry>(queryKey, (known) =>
      known && known.version > answer.version ? known : answer,
    );
    setCreatedId(answer.id);
  }

  function readHeld(entryId: string): ImportEntry | undefined {
    return cache.getQueryData(entryQuery(place, entryId).queryKey);
  }

  function close() {
    // The address changes with it, and the guard asks in the same turn.
    flushSync(() => {
      form.reload();
      endReason();
    });
    onClose();
  }

  const leave = () => askBefore(close, isUnsaved);

  function startComparison({ id: entryId, version }: ImportEntry) {
    decide.reset();
    const path = joinPaths(entryPath(place, entryId), apiPath`/compare`);
    compare.mutate(serverWrite<VersionInput>('POST', path, { version }, 'repeatable'), {
      onSuccess(answer) {
        const result = EntryComparison.parse(answer);
        hold(result.entry);
        setCompared(result);
      },
      onError(error) {
        // It decides nothing, so it can be about whatever the entry has become.
        const now = readHeld(entryId);
        if (isStaleWrite(error) && now && now.version !== version) startComparison(now);
      },
    });
  }

  function review({ id: entryId, version }: ImportEntry, decision: Decision) {
    const path = joinPaths(entryPath(place, entryId), apiPath`/review`);
    const body = { version, reason, ...decision };
    const search = searchChange(
      entryQuery(place, entryId),
      (now) => now.status === decision.status && now.version > version,
    );
    decide.mutate(serverWrite<EntryReviewInput>('POST', path, body, search), {
      // That it worked may turn out when its user has gone on typing.
      onSuccess: () => (isEdited.current ? endReason() : close()),
    });
  }

  return (
    <section className="panel stack entry-editor">
      <div className="entry-title">
        <h3 ref={heading} tabIndex={-1}>
          {held ? titleEntry(held) : t('documents.newEntry')}
        </h3>
        {held && <StatusBadge status={held.status} label={t(`documents.entryStatuses.${held.status}`)} />}
        <IconButton icon={X} label={t('photos.close')} onPress={leave} />
      </div>
      {held && held.regions.length > 0 && (
        <div className="actions">
          {held.regions.map(({ id: regionId, pageNumber }) => (
            <Link
              key={regionId}
              className="button"
              to={sourceLink(projectId, documentId, pageNumber, regionId)}
            >
              {t('documents.showSource')} · {t('documents.pageNumber', { page: pageNumber })}
            </Link>
          ))}
        </div>
      )}
      <VersionedForm
        // Whoever cancels is asked first.
        form={{ ...form, key, isEdited: isUnsaved, discard: undefined }}
        canSave={!isBusy && !lacksTarget(proposal) && (!held || form.isEdited)}
        isSecondary={held !== undefined && !form.isEdited}
        onCancel={leave}
      >
        {!held && (
          <label>
            {t('documents.objectType')}
            <select
              value={proposal.objectType}
              onChange={({ target }) => {
                const objectType = IMPORT_ENTRY_KINDS.find((kind) => kind === target.value);
                if (objectType) change({ objectType, fields: {}, existingObjectId: null });
              }}
            >
              {IMPORT_ENTRY_KINDS.map((kind) => (
                <option key={kind} value={kind}>
                  {t(`editing.objects.${kind}`)}
                </option>
              ))}
            </select>
          </label>
        )}
        <SourceFieldsForm
          projectId={projectId}
          kind={proposal.objectType}
          fields={proposal.fields}
          onChange={(fields) => change({ fields })}
        />
        <label>
          {t('documents.proposedAction')}
          <select
            value={proposal.proposedAction}
            onChange={({ target }) => {
              const proposedAction = PROPOSED_ACTIONS.find((action) => action === target.value);
              if (!proposedAction) return;
              change({ proposedAction, ...(proposedAction === 'CREATE' && { existingObjectId: null }) });
            }}
          >
            {PROPOSED_ACTIONS.map((action) => (
              <option key={action} value={action}>
                {t(`documents.actions.${action}`)}
              </option>
            ))}
          </select>
        </label>
        {proposal.proposedAction !== 'CREATE' && (
          <RemoteObjectPicker
            projectId={projectId}
            kind={proposal.objectType}
            title={t('documents.targetObject')}
            value={proposal.existingObjectId ?? ''}
            onChange={(existingObjectId) => change({ existingObjectId })}
            required
          />
        )}
      </VersionedForm>
      {held && (
        <>
          <div className="actions">
            <GatedButton
              className={comparison || form.isEdited ? undefined : 'primary'}
              isRunning={isBusy}
              offReason={form.isEdited ? t('documents.saveFirst') : undefined}
              onClick={() => startComparison(held)}
            >
              {t('documents.compareProject')}
            </GatedButton>
          </div>
          <SavingBar isSaving={compare.isPending || decide.isPending} />
          <ErrorAlert error={compare.error} />
          {comparison && (
            <ComparedObjects
              key={comparison.token}
              projectId={projectId}
              comparison={comparison}
              proposal={proposal}
              onChoose={change}
            />
          )}
          <ReasonField
            isAsking
            label={t('editing.reason')}
            value={reason}
            onChange={({ target }) => setReason(target.value)}
          />
          <ErrorAlert error={decide.error} />
          <div className="actions">
            {isOutdated && (
              <button type="button" className="primary" onClick={decide.reset}>
                {t('editing.reload')}
              </button>
            )}
            <GatedButton
              className={comparison && !isOutdated ? 'primary' : undefined}
              isRunning={isBusy}
              offReason={missingStep()}
              disabled={!canDecide}
              onClick={() =>
                comparison && review(held, { status: 'CONFIRMED', comparisonToken: comparison.token })
              }
            >
              {t('documents.confirmEntry')}
            </GatedButton>
            <RunButton
              isRunning={isBusy}
              disabled={!canDecide}
              onClick={() => review(held, { status: 'REJECTED' })}
            >
              {t('documents.rejectEntry')}
            </RunButton>
          </div>
          <CollapsibleSection title={t('documents.entryHistory')} onDemand>
            <ActivityHistory projectId={projectId} entityId={held.id} />
          </CollapsibleSection>
        </>
      )}
    </section>
  );
}

type Decision =
  { readonly status: 'CONFIRMED'; readonly comparisonToken: string } | { readonly status: 'REJECTED' };
