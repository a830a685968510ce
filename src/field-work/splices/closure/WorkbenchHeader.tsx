/*
 * Shows a closure's splice progress together with the controls for how the splices are displayed.
 * It keeps no state of its own: view and van mode arrive as props, and the controls only call
 * back, so a change becomes visible when the parent passes the new value down. The presence of
 * `progress` selects one of two headings, while the counters and the bar are read from
 * `model.summary`. The text and the bar can therefore show different percentages.
 */
import { Check, Truck } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { formatPercent } from '../../../core/display/formatPercent.ts';
import { ChoiceButtons } from '../../../core/ui/ChoiceButtons.tsx';
import { DeliveryBadge } from '../../../offline/ui/DeliveryBadge.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { MuffeSpliceModel } from './MuffeSpliceModel.ts';
import type { SpliceViewMode } from './spliceView.ts';

interface Props {
  readonly model: MuffeSpliceModel;
  /** The progress of the whole closure. Undefined if the splices are only a part of the page. */
  readonly progress: number | null | undefined;
  readonly isReadOnly: boolean;
  readonly view: SpliceViewMode;
  readonly onView: (view: SpliceViewMode) => void;
  readonly isVan: boolean;
  readonly onVan: () => void;
  readonly onReserves: () => void;
  /**
   * The link to the admin page is rendered only if this is given.
   */
  readonly adminHref?: string;
  readonly children: ReactNode;
}

/**
 * The order here is the order of the choices on screen. `as const` keeps the literal types, which
 * the translation keys and the values for `onView` depend on.
 */
const modes = ['diagram', 'cards'] as const;

/**
 * Names the closure, shows the progress of its splices, and contains the display settings. Compact, since the work
 * starts below it.
 */
export function WorkbenchHeader(props: Props) {
  // A `progress` of null isn't the same as undefined: it still selects the heading with the
  // closure's name, and null is then handed to `formatPercent`.
  const { model, progress, isReadOnly, view, onView, isVan, onVan, onReserves, adminHref } = props;
  const { t } = useTexts();
  const { muffeLabel, shaftAddress, reservesAvailable, summary } = model;
  // `reserveCount` is undefined for a package without a field plan. The default gives the
  // comparison below a number, and a count of 0 hides the button even if `reservesAvailable` is
  // true.
  const { reserveCount = 0, localPending } = summary;
  return (
    <header className="splice-header">
      <div>
        {progress !== undefined && (
          <h1>
            {muffeLabel} {shaftAddress && <small>{shaftAddress}</small>}
          </h1>
        )}
        <div className="heading">
          {progress === undefined ? (
            <h2>{t('fieldPlan.directions')}</h2>
          ) : (
            <p className="soft">
              {t('remaining.objectProgress')}: {formatPercent(progress)}
            </p>
          )}
          {/* Keeps its space while it is empty, so that nothing moves when the first splice is marked. */}
          <span className={localPending > 0 ? 'waiting' : 'waiting empty'}>
            <DeliveryBadge delivery="waiting">
              {t('muffePlan.pendingSync', { count: localPending })}
            </DeliveryBadge>
          </span>
        </div>
      </div>
      <div className="tools">
        <ChoiceButtons
          label={t('muffePlan.viewSwitch')}
          items={modes.map((mode) => ({ value: mode, label: t(`muffeSplice.modes.${mode}`) }))}
          value={view}
          onChange={onView}
        />
        <button
          type="button"
          className="van-mode"
          aria-pressed={isVan}
          title={t('muffeSplice.vanMode')}
          onClick={onVan}
        >
          <Truck size={24} aria-hidden />
          <span className="text">{t('muffeSplice.vanMode')}</span>
        </button>
        {reservesAvailable && reserveCount > 0 && (
          <button type="button" onClick={onReserves}>
            {t('muffeSplice.reservesCounter', { count: reserveCount })}
          </button>
        )}
        {adminHref && (
          <Link className="button" to={adminHref}>
            {t('muffePlan.adminRevision')}
          </Link>
        )}
      </div>
      <SpliceProgressBar model={model} />
      {props.children}
      {isReadOnly && (
        <p className="work-warning" role="status">
          {t('muffeSplice.readOnlyHint')}
        </p>
      )}
    </header>
  );
}

/**
 * Calculates its percentage from the counts instead of taking `progress`. With 3 of 8 splices
 * completed, the text gets Math.round(37.5) = 38. With none required, the division is skipped
 * because 0 / 0 is NaN, and `max` stays at 1 because a progress element needs a maximum above
 * zero. A plan with reserves only then fills the bar with 1 of 1.
 */
function SpliceProgressBar({ model }: Pick<Props, 'model'>) {
  const { t } = useTexts();
  const { required, completed } = model.summary;
  // A plan that only keeps tubes in reserve is done as soon as it is approved.
  const isReserveOnly = required === 0 && model.planStatus === 'APPROVED';
  return (
    <div className="v-progress">
      <span>{t('muffeSplice.splicedCounter', { completed, total: required })}</span>
      <progress
        max={Math.max(1, required)}
        value={isReserveOnly ? 1 : completed}
        aria-label={t('reziz.splicingProgress')}
      />
      <b>
        {isReserveOnly ? (
          <>
            <Check size={16} aria-hidden /> {t('muffePlan.reserveOnlyReady')}
          </>
        ) : (
          formatPercent(required === 0 ? 0 : Math.round((completed / required) * 100))
        )}
      </b>
    </div>
  );
}
