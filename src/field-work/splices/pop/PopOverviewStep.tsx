import { Link } from 'react-router';
import type { FieldPlan, PackageCable } from '../../../core/contracts/offlinePackage.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { nameCable } from '../../../core/display/nameCable.ts';
import { nameTube } from '../../../core/display/nameTube.ts';
import { ColorDot } from '../../../core/ui/ColorDot.tsx';
import { FactList } from '../../../core/ui/FactList.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import {
  type PopSpliceRow,
  type PopSpliceRows,
  type PopSpliceState,
  popSpliceStates,
} from './buildPopSpliceRows.ts';
import { countConfirmed, PopProgress } from './PopProgress.tsx';
import type { PopSpliceWizardProps } from './PopSpliceWizard.tsx';

interface Props
  extends Pick<PopSpliceWizardProps, 'projectName' | 'task' | 'snapshot' | 'cables' | 'adminHref'> {
  readonly splices: PopSpliceRows;
  readonly onSelect: (evs: number) => void;
}

/** The EVS that the plan uses, and the state of the whole POP. */
export function PopOverviewStep(props: Props) {
  const { projectName, task, snapshot, cables, adminHref, splices, onSelect } = props;
  const { t } = useTexts();
  const { rows, evs: offered, counts } = splices;
  const { fieldPlan } = snapshot;
  return (
    <div className="step">
      <h3>EVS · {offered.length}</h3>
      {fieldPlan == null && (
        <p role="status">{t(fieldPlan === null ? 'fieldPlan.noPlan' : 'fieldPlan.oldPackage')}</p>
      )}
      <div className="evs-choices">
        {offered.map((evs) => (
          <EvsButton
            key={evs}
            evs={evs}
            rows={rows.filter((row) => row.evs === evs)}
            onSelect={() => onSelect(evs)}
          />
        ))}
      </div>
      <PopProgress rows={rows} />
      <ul className="state-counts">
        {popSpliceStates
          .filter((state) => counts[state] > 0 || isAlwaysCounted(state))
          .map((state) => (
            <li key={state} className={`badge pop-${state}`}>
              {t(`popVisual.states.${state}`)} <b>{counts[state]}</b>
            </li>
          ))}
      </ul>
      {rows.some(({ mapped }) => !mapped) && <p role="alert">{t('popVisual.unmapped')}</p>}
      <FactList
        facts={[
          [t('popVisual.object'), cleanLabel(task.label, 'PoP')],
          [t('popVisual.project'), projectName],
          [t('popVisual.address'), cleanLabel(task.address, '')],
          [t('popVisual.evsInPlan'), offered.length],
        ]}
      />
      <details className="fold">
        <summary>{t('popVisual.cables', { count: cables.length })}</summary>
        <ul className="rows">
          {cables.map((cable) => (
            <CableLine key={cable.id} cable={cable} name={nameCable(cable, cables)} popId={task.id} />
          ))}
        </ul>
      </details>
      {fieldPlan && fieldPlan.reserves.length > 0 && (
        <details className="fold">
          <summary>{t('popVisual.reserves')}</summary>
          <ul className="rows">
            {groupReserves(fieldPlan).map(([connectionId, tubes]) => {
              const cable = cables.find(({ id }) => id === connectionId);
              return (
                <li key={connectionId}>
                  {cable ? nameCable(cable, cables) : t('reziz.physicalCable')} ·{' '}
                  {nameTube(tubes.join(', '), cable, 'source')}
                </li>
              );
            })}
          </ul>
        </details>
      )}
      {adminHref !== undefined && (
        <Link className="button" to={adminHref}>
          {t('popVisual.technical')}
        </Link>
      )}
    </div>
  );
}

function isAlwaysCounted(state: PopSpliceState): boolean {
  return state === 'completed' || state === 'started' || state === 'waiting';
}

const marks: Record<PopSpliceState, string> = {
  completed: '✓',
  started: '▶',
  waiting: '›',
  pending: '!',
  blocked: '!',
  conflict: '!',
};

interface EvsButtonProps {
  readonly evs: number;
  readonly rows: readonly PopSpliceRow[];
  readonly onSelect: () => void;
}

function EvsButton({ evs, rows, onSelect }: EvsButtonProps) {
  const { t } = useTexts();
  const state = joinStates(rows);
  const [done, total] = [countConfirmed(rows), rows.length];
  const name = [`EVS ${evs}`, t('popVisual.progress', { done, total }), t(`popVisual.states.${state}`)];
  return (
    <button type="button" className={`pop-${state}`} onClick={onSelect}>
      <span className="read-out">{name.join(' · ')}</span>
      <b aria-hidden>EVS {evs}</b>
      <span aria-hidden>{marks[state]}</span>
      <small aria-hidden>
        {done}/{total} HK-Bd
      </small>
    </button>
  );
}

/** States that need attention take precedence. */
function joinStates(rows: readonly PopSpliceRow[]): PopSpliceState {
  const has = (wanted: PopSpliceState) => rows.some(({ state }) => state === wanted);
  const urgent = (['conflict', 'blocked', 'pending'] as const).find(has);
  if (urgent) return urgent;
  if (rows.every(({ confirmed }) => confirmed)) return 'completed';
  return has('started') ? 'started' : 'waiting';
}

interface LineProps {
  readonly cable: PackageCable;
  readonly name: string;
  readonly popId: string;
}

function CableLine({ cable, name, popId }: LineProps) {
  const farEnds = (cable.endpoints ?? [])
    .filter((end) => end !== null)
    .filter(({ id }) => id !== popId)
    .map(({ label, address }) => [label, address].map((text) => cleanLabel(text, '')).filter(Boolean));
  const places = farEnds.map((parts) => parts.join(' · ')).join(' / ');
  return (
    <li>
      <ColorDot color={cable.cableColor} />
      <span>
        <b>{name}</b>
        {places && ` · ${places}`}
      </span>
    </li>
  );
}

/** The reserved tubes of each cable, in ascending order. */
function groupReserves({ reserves }: FieldPlan): [connectionId: string, tubes: number[]][] {
  const tubesByCable = new Map<string, number[]>();
  for (const { connectionId, number } of reserves) {
    const key = connectionId ?? '';
    tubesByCable.set(key, [...(tubesByCable.get(key) ?? []), ...(number == null ? [] : [number])]);
  }
  return [...tubesByCable].map(([connectionId, tubes]) => [connectionId, tubes.sort((a, b) => a - b)]);
}
