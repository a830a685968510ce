import { useEffect, useRef } from 'react';
import type {
  ConnectionReview,
  PartialPdfAnalysis,
  PopNode,
  PopReview,
  PresumedConnection,
} from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PHYSICAL_TYPES, PopForm } from '../shared/PopForm.tsx';
import { PopReferenceLink } from '../shared/PopReferenceLink.tsx';
import type { SendReview } from '../shared/SendReview.ts';
import { ConnectionCard } from './ConnectionCard.tsx';
import { describeAssignment, describeCable } from './describeReading.ts';
import { reviewTone } from './reviewTone.ts';

interface Props {
  readonly analysis: PartialPdfAnalysis;
  readonly errorMessage: string | undefined;
  readonly isDisabled: boolean;
  readonly onPartialReview: SendReview<ConnectionReview>;
  readonly onPopReview: SendReview<PopReview>;
}

/** Shows what the service could read of a plan, if that isn't enough for a project. The user reviews it here. */
export function PartialAnalysis(props: Props) {
  const { analysis, errorMessage, isDisabled, onPartialReview, onPopReview } = props;
  const { t, tFirst } = useTexts();
  const { issues, popNodes, popReferences = [], candidates, connections } = analysis;
  // Gets the focus, since the analysis appears above the button that the user has clicked.
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => heading.current?.focus(), []);
  const openNode = popNodes.find(({ reviewStatus }) => isOpen(reviewStatus));
  const openConnection = openNode ? undefined : connections.find(({ reviewStatus }) => isOpen(reviewStatus));
  const linkable = popNodes.filter(({ reviewStatus }) => reviewStatus !== 'REJECTED');
  return (
    <section className="import-analysis" aria-labelledby="import-analysis">
      {errorMessage && <p role="alert">{errorMessage}</p>}
      <div className="panel">
        <div className="heading">
          <h2 id="import-analysis" ref={heading} tabIndex={-1}>
            {t('projectImport.partial.heading')}
          </h2>
          <span className="soft">{t('projectImport.partial.pageCount', { count: analysis.pageCount })}</span>
        </div>
        <p>{t('projectImport.partial.explanation')}</p>
        {issues.length > 0 && (
          <div className="work-warning">
            <ul>
              {issues.map((code) => (
                <li key={code}>{tFirst([`projectImport.partial.issues.${code}`]) ?? code}</li>
              ))}
            </ul>
          </div>
        )}
      </div>

      <section className="panel" aria-labelledby="import-nodes">
        <h2 id="import-nodes">{t('projectImport.partial.popNodes')}</h2>
        {popNodes.map((node) => (
          <article key={node.id} className="import-node">
            <div className="heading">
              <h3>
                {node.designation} <span className="soft">· {PHYSICAL_TYPES[node.physicalType]}</span>
              </h3>
              <StatusBadge
                status={reviewTone(node.reviewStatus)}
                label={t(`projectImport.partial.popStatus.${node.reviewStatus}`)}
              />
            </div>
            <PopForm node={node} isDisabled={isDisabled} isNext={node === openNode} onReview={onPopReview} />
          </article>
        ))}
        {popReferences.length > 0 && (
          <CollapsibleSection
            title={`${t('projectImport.partial.unmatchedReferences')} (${popReferences.length})`}
          >
            <ul className="rows">
              {popReferences.map(({ id, text, page, linkedPopNodeId }) => (
                <PopReferenceLink
                  key={id}
                  id={id}
                  name={`${text} · ${t('projectImport.partial.page', { page })}`}
                  nodes={linkable}
                  linkedNodeId={linkedPopNodeId}
                  isDisabled={isDisabled}
                  onLink={(nodeId, onDone) =>
                    onPopReview({ decision: 'LINK_REFERENCE', nodeId, referenceId: id }, onDone)
                  }
                />
              ))}
            </ul>
          </CollapsibleSection>
        )}
      </section>

      <Findings analysis={analysis} />

      <section className="panel" aria-labelledby="import-connections">
        <h2 id="import-connections">
          {t('projectImport.partial.connections', { count: connections.length })}
        </h2>
        {connections.map((connection) => (
          <ConnectionCard
            key={connection.id}
            connection={connection}
            sessionId={analysis.sessionId}
            candidates={candidates}
            cables={analysis.cables}
            isDisabled={isDisabled}
            isNext={connection === openConnection}
            onReview={onPartialReview}
          />
        ))}
        <p className="soft">{t('projectImport.partial.noApply')}</p>
      </section>
    </section>
  );
}

function isOpen(status: PopNode['reviewStatus'] | PresumedConnection['reviewStatus']): boolean {
  return status !== 'CONFIRMED' && status !== 'REJECTED';
}

/** Lists what was found on the pages, for comparison. */
function Findings({ analysis }: { readonly analysis: PartialPdfAnalysis }) {
  const { t } = useTexts();
  const { candidates, cables, rezizAssignments } = analysis;
  return (
    <div className="panel import-findings">
      <p className="soft">
        {t('projectImport.partial.cableCount', { count: cables.length })} ·{' '}
        {t('projectImport.partial.assignmentCount', { count: rezizAssignments.length })}
      </p>
      <CollapsibleSection title={`${t('projectImport.partial.candidates')} (${candidates.length})`}>
        <ul>
          {candidates.map(({ id, kind, label, page }) => (
            <li key={id}>
              {kind} · {label} · {t('projectImport.partial.page', { page })}
            </li>
          ))}
        </ul>
      </CollapsibleSection>
      <CollapsibleSection title={t('projectImport.partial.cables')}>
        <ul>
          {cables.map((cable) => (
            <li key={cable.id}>{describeCable(cable, t('projectImport.partial.unknown'))}</li>
          ))}
        </ul>
      </CollapsibleSection>
      <CollapsibleSection title={t('projectImport.partial.assignments')}>
        <p className="soft">{t('projectImport.partial.assignmentCaution')}</p>
        <ul>
          {rezizAssignments.map((assignment) => (
            <li key={assignment.id}>{describeAssignment(assignment, t('projectImport.partial.reserve'))}</li>
          ))}
        </ul>
      </CollapsibleSection>
    </div>
  );
}
