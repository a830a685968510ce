import { Link } from 'react-router';
import type { EntryComparison } from '../../core/contracts/importEntries.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { sourceLink } from '../documentPaths.ts';
import { formatSourceValue } from '../workspace/sourceFields.ts';
import { nameEntryField } from './entryFields.ts';
import type { Proposal } from './entryForm.ts';

interface Props {
  readonly projectId: string;
  readonly comparison: EntryComparison['comparison'];
  /** The proposal as it is in the entry's form. */
  readonly proposal: Proposal;
  readonly onChoose: (choice: Pick<Proposal, 'proposedAction' | 'existingObjectId'>) => void;
}

/** Lists existing objects that may be the same as the one that the entry proposes, with the differences. */
export function ComparedObjects({ projectId, comparison, proposal, onChoose }: Props) {
  const { t } = useTexts();
  const { candidates, manualReviewRequired, manualDeviation } = comparison;
  return (
    <section className="stack compared-objects">
      <h4 ref={useFocusOnMount<HTMLHeadingElement>()} className="opened-part" tabIndex={-1}>
        {t('documents.comparison')}
      </h4>
      {manualReviewRequired && <p className="work-warning">{t('documents.manualReview')}</p>}
      {manualDeviation && <p className="work-warning">{t('documents.manualDeviation')}</p>}
      {candidates.length === 0 && <p>{t('documents.noMatches')}</p>}
      <ul className="rows">
        {candidates.map((candidate) => (
          <li key={candidate.id}>
            <Candidate
              projectId={projectId}
              candidate={candidate}
              isTarget={proposal.existingObjectId === candidate.id}
              onChoose={() =>
                onChoose({
                  proposedAction: candidate.manualCorrection ? 'KEEP' : 'LINK',
                  existingObjectId: candidate.id,
                })
              }
            />
          </li>
        ))}
      </ul>
    </section>
  );
}

interface CandidateProps {
  readonly projectId: string;
  readonly candidate: EntryComparison['comparison']['candidates'][number];
  readonly isTarget: boolean;
  readonly onChoose: () => void;
}

function Candidate({ projectId, candidate, isTarget, onChoose }: CandidateProps) {
  const { t, locale } = useTexts();
  const { id, label, manualCorrection, correction, sourceDocuments, differences } = candidate;
  return (
    <div className="stack">
      <b>{cleanLabel(label, shortenUuid(id).primary)}</b>
      {manualCorrection && <p>{[t('editing.manual'), correction?.reason].filter(Boolean).join(' · ')}</p>}
      {differences.length > 0 && (
        <dl className="differences">
          {differences.map(({ field, current, proposed }) => (
            <div key={field}>
              <dt>{nameEntryField(field)}</dt>
              <dd>
                {formatSourceValue(field, current, locale)} → {formatSourceValue(field, proposed, locale)}
              </dd>
            </div>
          ))}
        </dl>
      )}
      {sourceDocuments.map(({ id: regionId, pageNumber, document }) => (
        <Link key={regionId} to={sourceLink(projectId, document.id, pageNumber, regionId)}>
          {t('documents.showSource')} · {document.title} {document.documentVersion}
        </Link>
      ))}
      {!isTarget && (
        <button type="button" onClick={onChoose}>
          {t(manualCorrection ? 'documents.keepCorrection' : 'documents.chooseMatch')}
        </button>
      )}
    </div>
  );
}
