import { Link } from 'react-router';
import { useTexts } from '../translations/useTexts.ts';
import type { PlanningKind } from './planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
  readonly ownerId: string;
  /** Only they can go on with it. */
  readonly isNext?: boolean;
}

/** Leads from a guided plan to the tools that can change all of its draft. */
export function DraftToolsLink({ projectId, kind, ownerId, isNext = false }: Props) {
  const { t } = useTexts();
  const link = (
    <Link
      className={isNext ? 'button primary' : undefined}
      to={`/projects/${projectId}/network-planning/${kind}/${ownerId}/plan`}
    >
      {t('simplePlanning.advanced')}
    </Link>
  );
  return isNext ? <div className="actions">{link}</div> : link;
}
