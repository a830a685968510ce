import { memo, useMemo } from 'react';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { PhotoSection } from '../../photos/PhotoSection.tsx';
import { packagePhotoContext } from '../../photos/packagePhotoContext.ts';
import { splicePhotoScope } from '../../photos/photoScopes.ts';
import type { ObjectWork } from './ObjectWork.ts';

interface Props extends Pick<ObjectWork, 'stored' | 'object' | 'assignment'> {
  /** The cable that the page is about. */
  readonly cableId: string | undefined;
  readonly identity: OfflineIdentity;
  readonly section: string | undefined;
}

/**
 * The object's photos. In a section about other work, they are hidden until the user starts a photo there.
 * Memoized: the photos follow the queue themselves, so they needn't rerender for each checked item.
 */
export const ObjectPhotos = memo(function ObjectPhotos(props: Props) {
  const { stored, object, cableId, assignment, identity, section } = props;
  const context = useMemo(() => packagePhotoContext(stored, object.id), [stored, object.id]);
  return (
    <PhotoSection
      projectId={stored.project.id}
      objectId={object.id}
      kind={object.kind}
      user={identity}
      offlineContext={context}
      initialScope={assignment && splicePhotoScope(assignment)}
      defaultExpanded={section === 'photos'}
      hiddenUntilPhotoAdd={section !== undefined && section !== 'photos'}
      pageId={cableId}
    />
  );
});
