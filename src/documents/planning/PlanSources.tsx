import { Workflow } from 'lucide-react';
import { Link } from 'react-router';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ObjectSourceLinks } from '../../editing/sources/ObjectSourceLinks.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
  /** Path of the closure or POP whose plan contains the splice or proposal. */
  readonly ownerPath: string;
}

/** Links to the places in documents where a splice or a proposal was found, and to its plan. */
export function PlanSources({ ownerPath, ...place }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('planning.sources')} onDemand>
      <p className="soft">{t('planning.sourceHint')}</p>
      <ObjectSourceLinks {...place} />
      <PlanLink to={ownerPath} />
    </CollapsibleSection>
  );
}

/** Links to an object and its plan. */
export function PlanLink({ to }: { readonly to: string }) {
  const { t } = useTexts();
  return (
    <Link className="plan-link" to={to}>
      <Workflow size={18} aria-hidden />
      {t('planning.openPlan')}
    </Link>
  );
}
