import { X } from 'lucide-react';
import { useContext } from 'react';
import { flushSync } from 'react-dom';
import { Link } from 'react-router';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { ActivityHistory } from '../../editing/history/ActivityHistory.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { sourceLink } from '../documentPaths.ts';
import { SavingBar } from '../SavingBar.tsx';
import { ComparedObjects } from './ComparedObjects.tsx';
import { EntryDecision } from './EntryDecision.tsx';
import { titleEntry } from './entryFields.ts';
import { lacksTarget } from './entryForm.ts';
import { ProposalFields } from './ProposalFields.tsx';
import { useEntryComparison } from './useEntryComparison.ts';
import { useEntryReview } from './useEntryReview.ts';
import { useHeldEntry } from './useHeldEntry.ts';
import { useProposalForm } from './useProposalForm.ts';
import './draft.css';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly revisionId: string;
  /** Null for a new entry. */
  readonly entry: ImportEntry | null;
  readonly onCreated?: (entryId: string) => void;
  readonly onClose: () => void;
}

/**
 * Edits an entry of an import draft, compares it with the project, and confirms or rejects it. A new entry stays
 * open after it was saved.
 */
export function EntryEditor({ projectId, documentId, revisionId, entry, onCreated, onClose }: Props) {
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const heading = useFocusOnMount<HTMLHeadingElement>();
  const place = { projectId, revisionId };
  const held = useHeldEntry(place, entry);
  const { entry: stored } = held;
  const typed = useGuardedPart();
  const { form, proposal, change } = useProposalForm(place, held, onCreated);
  const { comparison: found, ...comparing } = useEntryComparison(place, held);
  // The editor stays open if the user has typed something while the decision was being sent.
  const review = useEntryReview(place, stored, () => typed.holdsInput() || close());

  const { isEdited, isSaving } = form;
  const isBusy = isSaving || comparing.isPending || review.isPending;
  const comparison = isEdited ? undefined : found;

  function close() {
    // `onClose` changes the address, and the guard of unsaved changes checks that immediately. The input must be
    // discarded by then.
    flushSync(() => {
      form.discard();
      review.forgetReason();
    });
    onClose();
  }

  const leave = () => askBefore(close, isEdited || review.reason !== '');

  return (
    <section className="panel stack entry-editor">
      <div className="entry-title">
        <h3 ref={heading} tabIndex={-1}>
          {stored ? titleEntry(stored) : t('documents.newEntry')}
        </h3>
        {stored && (
          <StatusBadge status={stored.status} label={t(`documents.entryStatuses.${stored.status}`)} />
        )}
        <IconButton icon={X} label={t('photos.close')} onPress={leave} />
      </div>
      {stored && stored.regions.length > 0 && (
        <div className="actions">
          {stored.regions.map(({ id, pageNumber }) => (
            <Link key={id} className="button" to={sourceLink(projectId, documentId, pageNumber, id)}>
              {t('documents.showSource')} · {t('documents.pageNumber', { page: pageNumber })}
            </Link>
          ))}
        </div>
      )}
      <DirtyFlagContext value={typed.report}>
        <VersionedForm
          form={{ ...form, key: `import-entry/${stored?.id ?? 'new'}` }}
          keepsInputOnCancel
          canSave={!isBusy && !lacksTarget(proposal) && (!stored || isEdited)}
          isSecondary={stored !== null && !isEdited}
          onCancel={leave}
        >
          <ProposalFields
            projectId={projectId}
            proposal={proposal}
            isNew={stored === null}
            onChange={change}
          />
        </VersionedForm>
      </DirtyFlagContext>
      {stored && (
        <>
          <div className="actions">
            <GatedButton
              className={comparison || isEdited ? undefined : 'primary'}
              isRunning={isBusy}
              disabledReason={isEdited ? t('documents.saveFirst') : undefined}
              onClick={() => {
                review.forgetFailure();
                comparing.compare(stored);
              }}
            >
              {t('documents.compareProject')}
            </GatedButton>
          </div>
          <SavingBar isSaving={review.isPending} isAsking={comparing.isPending} />
          <ErrorAlert error={comparing.error} />
          {comparison && (
            <ComparedObjects
              key={comparison.token}
              projectId={projectId}
              comparison={comparison}
              proposal={proposal}
              onChoose={change}
            />
          )}
          <EntryDecision
            entry={stored}
            review={review}
            comparison={comparison}
            isEdited={isEdited}
            isBusy={isBusy}
          />
          <CollapsibleSection title={t('documents.entryHistory')} onDemand>
            <ActivityHistory projectId={projectId} entityId={stored.id} />
          </CollapsibleSection>
        </>
      )}
    </section>
  );
}
