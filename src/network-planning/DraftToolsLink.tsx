import { Link } from 'react-router';
import { useTexts } from '../translations/useTexts.ts';
import type { PlanningKind } from './planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
  readonly ownerId: string;
  /** Whether only the advanced tools can complete the draft. The link is then the main button. */
  readonly isNext?: boolean;
}

/** Links from the guided plan to the advanced tools, which can change everything in a draft. */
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
