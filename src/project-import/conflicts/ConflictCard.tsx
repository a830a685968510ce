import type { ReactNode } from 'react';
import { DecisionKind, type UniversalConflict } from '../../core/contracts/importWorkbook.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { formatHkBdRanges } from '../shared/formatHkBdRanges.ts';

interface Props {
  readonly conflict: UniversalConflict;
  /** The kind of decision whose form is open. */
  readonly openKind: DecisionKind | undefined;
  readonly onOpen: (actionKind: DecisionKind) => void;
  readonly canDecide: boolean;
  readonly children: (actionKind: DecisionKind) => ReactNode;
}

const MOST_ROWS = 8;

/** Shows a conflict, its facts and the decisions that the service allows. */
export function ConflictCard({ conflict, openKind, onOpen, canDecide, children }: Props) {
  const { t, tFirst } = useTexts();
  const { objectLabel, address, category, deferred, problemCode, problemDetail, tubes } = conflict;
  return (
    <article className="import-conflict">
      <div className="heading">
        <div>
          <h4>{objectLabel || '—'}</h4>
          {address && <small>{address}</small>}
        </div>
        <span className="import-conflict-badges">
          {deferred && <span className="badge">{t('projectImport.conflicts.deferredBadge')}</span>}
          <span className="badge pending">
            {tFirst([`projectImport.conflicts.categories.${category}`]) ?? category}
          </span>
        </span>
      </div>
      <div>
        <b>{tFirst([`projectImport.excel.issueCodes.${problemCode}`]) ?? problemCode}</b>
        <p>{problemDetail}</p>
        {deferred && <p>{t('projectImport.conflicts.deferredNote', { reason: deferred.reason })}</p>}
      </div>
      <FactList
        className="import-conflict-facts"
        facts={[
          [t('projectImport.conflicts.fieldCable'), conflict.cableLabel],
          [t('projectImport.conflicts.fieldModules'), tubes.length > 0 ? formatHkBdRanges(tubes) : undefined],
          [t('projectImport.conflicts.fieldOriginal'), conflict.originalValue || '—'],
        ]}
      />
      <div className="actions">
        {DecisionKind.options
          .filter((kind) => conflict.allowedActions.includes(kind))
          .map((kind) => (
            <RunButton
              key={kind}
              aria-expanded={kind === openKind}
              disabled={!canDecide}
              onClick={() => onOpen(kind)}
            >
              {t(`projectImport.conflicts.actions.${kind}`)}
            </RunButton>
          ))}
      </div>
      {openKind && children(openKind)}
      <CollapsibleSection title={t('projectImport.conflicts.technicalDetails')} onDemand>
        <TechnicalDetails conflict={conflict} />
      </CollapsibleSection>
    </article>
  );
}

function TechnicalDetails({ conflict: { technicalIds, sourceRows } }: Pick<Props, 'conflict'>) {
  const further = sourceRows.length - MOST_ROWS;
  return (
    <div className="import-conflict-details">
      <p>IDs: {technicalIds.join(', ') || '—'}</p>
      <p>
        {sourceRows
          .slice(0, MOST_ROWS)
          .map(({ sheet, row }) => `${sheet}!R${row}`)
          .join(', ')}
        {further > 0 && ` (+${further})`}
      </p>
    </div>
  );
}
