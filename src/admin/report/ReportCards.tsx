/*
 * Renders one list item per reported cabinet, closure or POP. Each exported card has its object
 * described as lines of text, then hands name, badge, link and boxes to the shared ReportCard
 * frame. Cabinets and closures show finished and remaining work, a POP only what was finished. The
 * exported cards are memoized, so their parent has to pass objects and cables that keep their
 * identity between renders.
 */
import { CircleCheck, CircleDashed } from 'lucide-react';
import { Fragment, memo, type ReactNode } from 'react';
import { Link } from 'react-router';
import type { ReportedKvz, ReportedMuffe, ReportedPop } from '../../core/contracts/periodReport.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { describeKvz, describeMuffe, describePop, type ReportLine } from './reportLines.ts';

interface ProjectProps {
  readonly projectId: string;
  /**
   * Compared by identity in the memoized cards: a new array on each render would make every card
   * describe its lines again.
   */
  readonly cables: readonly KnownCable[];
}

/**
 * When the list grows, the cards that are already there get the same `projectId`, `cables` and
 * `kvz`, so their parent's render skips them.
 */
export const KvzReportCard = memo(function KvzReportCard(
  props: ProjectProps & { readonly kvz: ReportedKvz },
) {
  const { projectId, cables, kvz } = props;
  const texts = useTexts();
  const { t } = texts;
  // The describing functions take the translations, the locale and the known cables as one object.
  const { done, remaining } = describeKvz(kvz, { ...texts, cables });
  return (
    <ReportCard
      object={kvz}
      name={cleanLabel(kvz.number, 'KVz')}
      badge={<StatusBadge status={kvz.status} />}
      to={objectPath(projectId, 'Kvz', kvz.id)}
      linkText={t('periodReport.openKvz')}
    >
      <DoneBox title={t('periodReport.doneInPeriod')} lines={done} />
      <RemainingBox lines={remaining} />
    </ReportCard>
  );
});

export const MuffeReportCard = memo(function MuffeReportCard(
  props: ProjectProps & { readonly muffe: ReportedMuffe },
) {
  const { projectId, cables, muffe } = props;
  const texts = useTexts();
  const { t } = texts;
  // Unlike a cabinet, a closure without recorded details yields no finished lines. DoneBox then
  // shows its title alone.
  const { done, remaining } = describeMuffe(muffe, { ...texts, cables });
  return (
    <ReportCard
      object={muffe}
      name={cleanLabel(muffe.designation, 'Muffe')}
      badge={<StatusBadge status={muffe.status} />}
      to={objectPath(projectId, 'Muffe', muffe.id)}
      linkText={t('periodReport.openMuffe')}
    >
      <DoneBox title={t('periodReport.doneInPeriod')} lines={done} />
      <RemainingBox lines={remaining} />
    </ReportCard>
  );
});

/**
 * Has no RemainingBox, since describePop returns a single list of lines instead of a finished and
 * a remaining one.
 */
export const PopReportCard = memo(function PopReportCard(
  props: ProjectProps & { readonly pop: ReportedPop },
) {
  const { projectId, cables, pop } = props;
  const texts = useTexts();
  const { t } = texts;
  return (
    <ReportCard
      object={pop}
      name={`${cleanLabel(pop.designation, 'PoP')} (${pop.physicalType})`}
      // Says what the card lists. A green badge would mark the POP as completed, but some of its splices may still
      // be open.
      badge={<span className="badge">{t('periodReport.popCompletedBadge')}</span>}
      to={objectPath(projectId, 'Pop', pop.id)}
      linkText={t('periodReport.openPop')}
    >
      <DoneBox title={t('periodReport.popCompletedTitle')} lines={describePop(pop, { ...texts, cables })} />
    </ReportCard>
  );
});

interface CardProps {
  /**
   * Just the fields that the frame reads from all three kinds of object. A status isn't among
   * them, so the badge is passed in ready-made.
   */
  readonly object: { readonly address: string; readonly lastActivityAt: string };
  readonly name: string;
  readonly badge: ReactNode;
  readonly to: string;
  readonly linkText: string;
  readonly children: ReactNode;
}

/**
 * The root is a list item, so a card has to be placed inside a list. The link text is the same on
 * all cards of a kind; the label for screen readers therefore adds the name, as in "link text: KVz
 * 7".
 */
function ReportCard({ object, name, badge, to, linkText, children }: CardProps) {
  const { locale } = useTexts();
  // An empty result leaves out the whole paragraph.
  const address = cleanLabel(object.address, '');
  return (
    <li className="panel period-card">
      <div className="heading">
        <div>
          <h3>{name}</h3>
          {address && <p className="soft">{address}</p>}
        </div>
        {badge}
      </div>
      {children}
      <div className="heading">
        <small>{formatDateTime(object.lastActivityAt, locale)}</small>
        <Link className="button" to={to} aria-label={`${linkText}: ${name}`}>
          {linkText}
        </Link>
      </div>
    </li>
  );
}

function DoneBox({ title, lines }: { readonly title: string; readonly lines: readonly ReportLine[] }) {
  return (
    <div>
      <h4>
        <CircleCheck size={18} aria-hidden />
        {title}
      </h4>
      <Lines lines={lines} />
    </div>
  );
}

function RemainingBox({ lines }: { readonly lines: readonly ReportLine[] }) {
  const { t } = useTexts();
  // An empty list is a result of its own here: it says that nothing remains, whereas DoneBox adds
  // no text for an empty list.
  if (lines.length === 0) {
    return (
      <div>
        <h4>
          <CircleCheck size={18} aria-hidden />
          {t('periodReport.remainingWork')}
        </h4>
        <StatusBadge status="completed" label={t('periodReport.noRemaining')} />
      </div>
    );
  }
  return (
    <div className="period-open">
      <h4>
        <CircleDashed size={18} aria-hidden />
        {t('periodReport.remainingWork')}
      </h4>
      <Lines lines={lines} />
    </div>
  );
}

/**
 * The first element of a line is its text, and the others are items that get a span each. The
 * explicit space keeps neighbouring items apart. Positions can serve as keys because the rows hold
 * no state.
 */
function Lines({ lines }: { readonly lines: readonly ReportLine[] }) {
  if (lines.length === 0) return null;
  return (
    <ul>
      {lines.map(([text, ...items], line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines can have the same text
        <li key={line}>
          {text}
          {items.map((item, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two items can have the same text
            <Fragment key={place}>
              {' '}
              <span>{item}</span>
            </Fragment>
          ))}
        </li>
      ))}
    </ul>
  );
}
