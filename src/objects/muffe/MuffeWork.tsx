import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { ConstructionStatusBadge } from '../../editing/ConstructionStatusBadge.tsx';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { PhotoSection } from '../../photos/PhotoSection.tsx';
import { RouteTracePanel } from '../../views/trace/RouteTracePanel.tsx';
import { HouseDirections } from './HouseDirections.tsx';
import { MuffeChecklist } from './MuffeChecklist.tsx';
import { MuffeComments } from './MuffeComments.tsx';
import { MuffeDetails } from './MuffeDetails.tsx';
import { MuffeDirections } from './MuffeDirections.tsx';
import { MuffePlan } from './MuffePlan.tsx';
import type { MuffeSection } from './muffeSections.ts';
import { nameMuffe } from './nameMuffe.ts';

interface Props {
  readonly section: MuffeSection;
  readonly muffe: MuffeDetail;
  readonly user: User;
}

/** One section of the work at a closure. */
export function MuffeWork(props: Props) {
  const { muffe } = props;
  return (
    <>
      <PageHeader
        title={nameMuffe(muffe)}
        description={cleanLabel(muffe.schacht.address, '')}
        actions={<ConstructionStatusBadge value={muffe.status} />}
      />
      <SectionContent {...props} />
    </>
  );
}

function SectionContent({ section, muffe, user }: Props) {
  const photoTarget = { projectId: muffe.projectId, objectId: muffe.id, kind: 'Muffe' } as const;
  switch (section) {
    case 'checklist':
      return (
        <>
          <MuffeChecklist muffe={muffe} />
          <PhotoSection {...photoTarget} user={user} hiddenUntilPhotoAdd />
        </>
      );
    case 'splice-map':
      return muffe.isHouseDistribution ? null : <MuffePlan muffe={muffe} user={user} />;
    case 'works':
      if (muffe.isHouseDistribution) return <HouseDirections muffe={muffe} />;
      return (
        <>
          <MuffeDirections muffe={muffe} user={user} />
          <PhotoSection {...photoTarget} user={user} hiddenUntilPhotoAdd />
        </>
      );
    case 'trace':
      return <RouteTracePanel projectId={muffe.projectId} kind="Muffe" objectId={muffe.id} defaultOpen />;
    case 'photos':
      return <PhotoSection {...photoTarget} user={user} defaultExpanded />;
    case 'comments':
      return <MuffeComments muffe={muffe} user={user} />;
    case 'details':
      return <MuffeDetails muffe={muffe} user={user} />;
    case 'history':
      return <HistoryPanel projectId={muffe.projectId} muffeId={muffe.id} />;
  }
}
