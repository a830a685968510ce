import { CircleCheck, ShieldAlert, TriangleAlert } from 'lucide-react';
import { useRef } from 'react';
import type { ReviewItem } from '../../core/contracts/projectImports.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CorrectionForm } from './CorrectionForm.tsx';
import { correctionOf, suggestedFixOf } from './corrections.ts';
import type { ReviewTools } from './SmartReviewStep.tsx';

interface Props {
  readonly item: ReviewItem;
  readonly tools: ReviewTools;
  /** Whether this is the next conflict that the user has to resolve. Its main button is then highlighted. */
  readonly isNext: boolean;
  readonly isCorrected: boolean;
  readonly onCorrect: (isCorrected: boolean) => void;
}

const levels = {
  RED: { Icon: ShieldAlert, look: 'is-conflict', badge: 'needs_review', text: 'badgeRed' },
  YELLOW: { Icon: TriangleAlert, look: 'is-note', badge: 'pending', text: 'badgeYellow' },
} as const;
const otherLevel = {
  Icon: CircleCheck,
  look: 'is-settled',
  badge: 'completed',
  text: 'badgeYellow',
} as const;
const settledTexts = { RESOLVED: 'badgeResolved', ACCEPTED: 'badgeAccepted', OPEN: undefined } as const;

export function FindingCard({ item, tools, isNext, isCorrected, onCorrect }: Props) {
  const { t } = useTexts();
  const card = useRef<HTMLElement>(null);
  useFocusWhenLost(card, `${item.status} ${isCorrected}`);
  const { Icon, look, badge, text } = levels[item.level] ?? otherLevel;
  const { page, region = null, details } = item;
  const isOpen = item.status === 'OPEN';
  const correction = correctionOf(item);
  const suggestedFix = isOpen ? suggestedFixOf(item) : undefined;
  return (
    <article ref={card} tabIndex={-1} className={`panel import-finding ${look}`}>
      <div className="heading">
        <h3>
          <Icon size={20} aria-hidden />
          {item.objectLabel || '—'}
          {details?.tubeNumber != null && ` · HK-Bd ${details.tubeNumber}`}
        </h3>
        <span className="import-finding-badges">
          <span className="badge">{item.category}</span>
          <span className={`badge ${badge}`}>
            {t(`projectImport.smartReview.${settledTexts[item.status] ?? text}`)}
          </span>
          {page !== undefined && <span className="badge">PDF p. {page}</span>}
        </span>
      </div>
      <p>{item.reason}</p>
      <FactList
        className="import-finding-facts"
        facts={[
          [t('projectImport.smartReview.originalPdf'), item.originalValue],
          [t('projectImport.smartReview.proposedFix'), item.proposedValue],
          [t('projectImport.smartReview.issueType'), item.code],
        ]}
      />
      {isCorrected && correction && (
        <CorrectionForm item={item} correction={correction} tools={tools} onClose={() => onCorrect(false)} />
      )}
      <div className="actions">
        {suggestedFix && (
          <RunButton
            className={isNext ? 'primary' : undefined}
            disabled={!tools.canSend}
            onClick={() => tools.send(suggestedFix)}
          >
            {t('projectImport.smartReview.applySuggestedFix')}
          </RunButton>
        )}
        {isOpen && correction && !isCorrected && (
          <RunButton
            className={isNext && !suggestedFix ? 'primary' : undefined}
            disabled={!tools.canSend}
            onClick={() => onCorrect(true)}
          >
            {t('projectImport.smartReview.editManual')}
          </RunButton>
        )}
        {item.canAcceptWarning && (
          <RunButton
            disabled={!tools.canSend}
            onClick={() => tools.send({ type: 'ACCEPT_WARNING', warningKey: item.id })}
          >
            {t('projectImport.smartReview.acceptWarning')}
          </RunButton>
        )}
        {tools.onShowInPdf && page !== undefined && (
          <button
            type="button"
            onClick={() => tools.onShowInPdf?.({ page, region, label: item.objectLabel })}
          >
            {t('projectImport.smartReview.viewInPdf')}
          </button>
        )}
      </div>
    </article>
  );
}
