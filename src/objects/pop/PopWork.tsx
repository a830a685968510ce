import type { User } from '../../core/contracts/accounts.ts';
import type { PopDetail } from '../../core/contracts/pops.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useAskedScope, useNavigateToComments } from '../../editing/comments/useNavigateToComments.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PrimaryDocumentLink } from '../../field-work/route/PrimaryDocumentLink.tsx';
import { PhotoQuickAdd } from '../../photos/PhotoQuickAdd.tsx';
import { PhotoSection } from '../../photos/PhotoSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { RouteTracePanel } from '../../views/trace/RouteTracePanel.tsx';
import { PopCableForm } from '../cables/PopCableForm.tsx';
import { EvsList } from './EvsList.tsx';
import { PopCableList } from './PopCableList.tsx';
import { PopComments } from './PopComments.tsx';
import { PopInstallationMilestone } from './PopInstallationMilestone.tsx';
import { PopPlan } from './PopPlan.tsx';
import { PopSpliceProgress } from './PopSpliceProgress.tsx';
import { readPopStatus } from './popProgress.ts';
import type { PopSection } from './popSections.ts';
import { SourceDocumentForm } from './SourceDocumentForm.tsx';

interface Props {
  readonly section: PopSection;
  readonly pop: PopDetail;
  readonly user: User;
}

/** One section of the work at a POP, below a header with the POP's splicing progress. */
export function PopWork({ section, pop, user }: Props) {
  const { t } = useTexts();
  return (
    <>
      <PageHeader
        title={cleanLabel(pop.designation, 'PoP')}
        description={pop.address}
        actions={<StatusBadge status={readPopStatus(pop)} label={t(`pop.statuses.${pop.spliceStatus}`)} />}
      />
      <SectionContent section={section} pop={pop} user={user} />
    </>
  );
}

function SectionContent({ section, pop, user }: Props) {
  const askedScope = useAskedScope([]);
  const photoTarget = { projectId: pop.projectId, objectId: pop.id, kind: 'Pop' } as const;
  switch (section) {
    case 'evs':
      return <EvsList pop={pop} user={user} />;
    case 'splice-plan':
      return (
        <>
          {pop.missingCables > 0 && <PopSpliceProgress pop={pop} />}
          <PopPlan pop={pop} user={user} />
          {pop.missingCables === 0 && <PopSpliceProgress pop={pop} />}
        </>
      );
    case 'cables':
      return (
        <>
          <PopCableList pop={pop} />
          {user.role === 'ADMIN' && <PopCableForm pop={pop} />}
        </>
      );
    case 'installation':
      return <PopInstallation pop={pop} user={user} />;
    case 'photos':
      return <PhotoSection {...photoTarget} user={user} defaultExpanded />;
    case 'comments':
      return <PopComments pop={pop} user={user} askedScope={askedScope} />;
    case 'trace':
      return <RouteTracePanel projectId={pop.projectId} kind="Pop" objectId={pop.id} defaultOpen />;
    case 'details':
      return (
        <>
          <ObjectEditTools projectId={pop.projectId} kind="Pop" id={pop.id} canEdit />
          <RouteTracePanel projectId={pop.projectId} kind="Pop" objectId={pop.id} />
          <PrimaryDocumentLink projectId={pop.projectId} />
          <SourceDocumentForm projectId={pop.projectId} />
          <HistoryPanel projectId={pop.projectId} popId={pop.id} />
        </>
      );
    case 'history':
      return <HistoryPanel projectId={pop.projectId} popId={pop.id} />;
  }
}

function PopInstallation({ pop, user }: Omit<Props, 'section'>) {
  const { t } = useTexts();
  const comment = useNavigateToComments('Pop', pop);
  const photoTarget = { projectId: pop.projectId, objectId: pop.id, kind: 'Pop' } as const;
  return (
    <>
      <PopInstallationMilestone projectId={pop.projectId} popId={pop.id} />
      <section className="panel">
        <div className="heading">
          <h2>{t('photos.scope.POP_INSTALLATION')}</h2>
          <PhotoQuickAdd {...photoTarget} type="POP_INSTALLATION" onComment={() => comment()} />
        </div>
      </section>
      <PhotoSection {...photoTarget} user={user} hiddenUntilPhotoAdd />
    </>
  );
}
