import type { RefObject } from 'react';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { FieldSplicePlan } from '../splices/FieldSplicePlan.tsx';
import { CableMeters } from './CableMeters.tsx';
import { CommentBlock, type CommentForm } from './CommentBlock.tsx';
import type { Block } from './chooseBlocks.ts';
import { KvzCassettes, KvzChecklist } from './KvzBlocks.tsx';
import { MuffeChecklistBlock, MuffeDirections } from './MuffeBlocks.tsx';
import { ObjectPhotos } from './ObjectPhotos.tsx';
import type { BlockProps } from './ObjectWork.ts';
import { EvsList, PopInstallation } from './PopBlocks.tsx';
import { SpliceWorkCard } from './SpliceWorkCard.tsx';

interface Props extends BlockProps {
  readonly block: Block;
  readonly identity: OfflineIdentity;
  readonly section: string | undefined;
  readonly commentForm: RefObject<CommentForm | null>;
}

export function WorkBlock({ block, identity, section, commentForm, ...props }: Props) {
  const { t } = useTexts();
  const { work } = props;
  switch (block) {
    case 'bundle layout':
      return <ComingScreen title={t('bdLayout.title')} />;
    case 'cables':
      return <CableMeters {...props} />;
    case 'kvz checklist':
      return <KvzChecklist {...props} />;
    case 'kvz cassettes':
      return <KvzCassettes {...props} />;
    case 'muffe checklist':
      return <MuffeChecklistBlock {...props} />;
    case 'directions':
      return <MuffeDirections {...props} />;
    case 'pop installation':
      return <PopInstallation {...props} />;
    case 'evs':
      return <EvsList {...props} />;
    case 'splice card':
      return (
        work.assignment && (
          <section className="panel">
            <SpliceWorkCard {...props} assignment={work.assignment} />
          </section>
        )
      );
    case 'splice plan':
      return <FieldSplicePlan {...props} role={identity.role} isPage={section !== undefined} />;
    case 'trace':
      return <ComingScreen title={t('routeTrace.title')} />;
    case 'photos':
      return (
        <ObjectPhotos
          stored={work.stored}
          object={work.object}
          assignment={work.assignment}
          identity={identity}
          section={section}
        />
      );
    case 'comments':
      return <CommentBlock {...props} form={commentForm} isOpen={section === 'comments'} />;
  }
}
