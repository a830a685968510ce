import type { User } from '../../core/contracts/accounts.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { formatPercent } from '../../core/display/formatPercent.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { ConstructionStatusBadge } from '../../editing/ConstructionStatusBadge.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PhotoSection } from '../../photos/PhotoSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { BundleLayoutPanel } from '../../views/trace/BundleLayoutPanel.tsx';
import { RouteTracePanel } from '../../views/trace/RouteTracePanel.tsx';
import '../objects.css';
import { KvzCassettes } from './KvzCassettes.tsx';
import { KvzChecklist } from './KvzChecklist.tsx';
import { KvzComments } from './KvzComments.tsx';
import { KvzDetails } from './KvzDetails.tsx';
import { KvzPhysicalCables } from './KvzPhysicalCables.tsx';
import { KvzSpliceReference } from './KvzSpliceReference.tsx';
import type { KvzSection } from './kvzSections.ts';
import { nameKvz } from './nameKvz.ts';
import { type KvzTicks, useKvzTicks } from './useKvzTicks.ts';

interface Props {
  readonly section: KvzSection;
  readonly kvz: KvzDetail;
  readonly user: User;
}

/** One section of the work at a cabinet, below a header with the cabinet's progress. */
export function KvzWork({ section, kvz, user }: Props) {
  const { t } = useTexts();
  const ticks = useKvzTicks(kvz);
  return (
    <>
      <PageHeader
        title={nameKvz(kvz)}
        description={
          <span className="work-state">
            {t('workProgress')}: {formatPercent(kvz.workProgress)}
            {/* Beside existing text, so that nothing moves when the user checks the next item. */}
            <span role="status">{ticks.isSaved && `✓ ${t('saved')}`}</span>
          </span>
        }
        actions={<ConstructionStatusBadge value={kvz.status} />}
      />
      {ticks.error !== null && (
        <div className="write-error">
          <ErrorAlert error={ticks.error} />
        </div>
      )}
      <SectionContent section={section} kvz={kvz} user={user} ticks={ticks} />
    </>
  );
}

function SectionContent({ section, kvz, user, ticks }: Props & { readonly ticks: KvzTicks }) {
  const photoTarget = { projectId: kvz.projectId, objectId: kvz.id, kind: 'Kvz' } as const;
  switch (section) {
    case 'checklist':
      return (
        <>
          <KvzChecklist kvz={kvz} ticks={ticks} />
          <PhotoSection {...photoTarget} user={user} hiddenUntilPhotoAdd />
        </>
      );
    case 'cassettes':
      return (
        <>
          <KvzCassettes kvz={kvz} isAdmin={user.role === 'ADMIN'} />
          <PhotoSection {...photoTarget} user={user} hiddenUntilPhotoAdd />
        </>
      );
    case 'cables':
      return (
        <>
          <BundleLayoutPanel
            projectId={kvz.projectId}
            kvzId={kvz.id}
            kvzNumber={kvz.number}
            kvzAddress={kvz.address}
          />
          <KvzPhysicalCables projectId={kvz.projectId} kvzId={kvz.id} user={user} />
        </>
      );
    case 'trace':
      return (
        <>
          <RouteTracePanel projectId={kvz.projectId} kind="Kvz" objectId={kvz.id} defaultOpen />
          <KvzSpliceReference kvz={kvz} />
        </>
      );
    case 'splice':
      return <KvzSpliceReference kvz={kvz} />;
    case 'photos':
      return <PhotoSection {...photoTarget} user={user} defaultExpanded />;
    case 'comments':
      return <KvzComments kvz={kvz} user={user} />;
    case 'details':
      return <KvzDetails kvz={kvz} />;
    case 'history':
      return <HistoryPanel projectId={kvz.projectId} kvzId={kvz.id} />;
  }
}
