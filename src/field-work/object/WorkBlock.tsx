import type { RefObject } from 'react';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { BundleLayoutPanel } from '../../views/trace/BundleLayoutPanel.tsx';
import { RouteTracePanel } from '../../views/trace/RouteTracePanel.tsx';
import { FieldSplicePlan } from '../splices/FieldSplicePlan.tsx';
import { CableMeters } from './CableMeters.tsx';
import { CommentBlock, type CommentForm } from './CommentBlock.tsx';
import type { Block } from './chooseBlocks.ts';
import { FieldKvzCassettes, FieldKvzChecklist } from './KvzBlocks.tsx';
import { FieldMuffeDirections, MuffeChecklistBlock } from './MuffeBlocks.tsx';
import { ObjectPhotos } from './ObjectPhotos.tsx';
import type { BlockProps } from './ObjectWork.ts';
import { EvsSplices, PopInstallation } from './PopBlocks.tsx';
import { SpliceWorkCard } from './SpliceWorkCard.tsx';

interface Props extends BlockProps {
  readonly block: Block;
  readonly identity: OfflineIdentity;
  readonly section: string | undefined;
  readonly commentForm: RefObject<CommentForm | null>;
}

export function WorkBlock({ block, identity, section, commentForm, ...props }: Props) {
  const { work } = props;
  const { object, cable, assignment, stored, queue } = work;
  const projectId = stored.project.id;
  switch (block) {
    case 'bundle layout':
      return (
        <BundleLayoutPanel
          projectId={projectId}
          kvzId={object.id}
          kvzNumber={object.label}
          kvzAddress={object.address}
          pkg={stored}
          operations={queue}
          // Folded, so that the cables to be measured, which follow below, are visible immediately.
          defaultOpen={false}
        />
      );
    case 'cables':
      return <CableMeters {...props} />;
    case 'kvz checklist':
      return <FieldKvzChecklist {...props} />;
    case 'kvz cassettes':
      return <FieldKvzCassettes {...props} />;
    case 'muffe checklist':
      return <MuffeChecklistBlock {...props} />;
    case 'directions':
      return <FieldMuffeDirections {...props} />;
    case 'pop installation':
      return <PopInstallation {...props} />;
    case 'evs':
      return <EvsSplices {...props} />;
    case 'splice card':
      return (
        assignment && (
          <section className="panel">
            <SpliceWorkCard {...props} assignment={assignment} />
          </section>
        )
      );
    case 'splice plan':
      return <FieldSplicePlan {...props} role={identity.role} isPage={section !== undefined} />;
    case 'trace':
      return (
        <RouteTracePanel
          projectId={projectId}
          kind={cable ? 'CableConnection' : object.kind}
          objectId={cable?.id ?? object.id}
          assignmentId={assignment?.id}
          pkg={stored}
          operations={queue}
          defaultOpen={section === 'trace'}
        />
      );
    case 'photos':
      return (
        <ObjectPhotos
          stored={stored}
          object={object}
          cableId={cable?.id}
          assignment={assignment}
          identity={identity}
          section={section}
        />
      );
    case 'comments':
      return <CommentBlock {...props} form={commentForm} isOpen={section === 'comments'} />;
  }
}
