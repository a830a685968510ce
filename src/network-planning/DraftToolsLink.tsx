import { Link } from 'react-router';
import { useTexts } from '../translations/useTexts.ts';
import type { PlanningKind } from './planningKinds.ts';

interface Props {
  readonly projectId: string;
  readonly kind: PlanningKind;
  readonly ownerId: string;
}

/** Leads from a guided plan to the tools that can change all of its draft. */
export function DraftToolsLink({ projectId, kind, ownerId }: Props) {
  const { t } = useTexts();
  return (
    <Link to={`/projects/${projectId}/network-planning/${kind}/${ownerId}/plan`}>
      {t('simplePlanning.advanced')}
    </Link>
  );
}
