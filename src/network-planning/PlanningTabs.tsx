import { Link } from 'react-router';
import { useTexts } from '../translations/useTexts.ts';
import { PLANNING_KINDS, type PlanningKind } from './planningKinds.ts';

interface Props {
  readonly label: string;
  readonly current: PlanningKind;
  readonly linkTo: (kind: PlanningKind) => string;
}

const names = {
  kvz: 'manualPlanning.steps.kvz',
  muffen: 'manualPlanning.steps.muffen',
  popEvs: 'planningFlow.pop',
} as const;

/** Tabs for cabinets, closures and POPs. */
export function PlanningTabs({ label, current, linkTo }: Props) {
  const { t } = useTexts();
  return (
    <nav className="tabs" aria-label={label}>
      {PLANNING_KINDS.map((kind) => (
        <Link key={kind} to={linkTo(kind)} aria-current={kind === current ? 'page' : undefined}>
          {t(names[kind])}
        </Link>
      ))}
    </nav>
  );
}
