import { Link } from 'react-router';
import type { WorkComment, WorkObject } from '../../core/contracts/work.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { objectRoute } from '../objectRoute.ts';
import { useCommentedObjects } from './useCommentedObjects.ts';
import '../editing.css';

interface Props {
  readonly projectId: string;
  readonly comments: readonly WorkComment[];
  /** Objects that the screen has already loaded. */
  readonly listed: readonly WorkObject[];
}

/** The latest comments in a project. Each one names its object and links to it. */
export function LatestComments({ projectId, comments, listed }: Props) {
  const { locale } = useTexts();
  const objects = useCommentedObjects(projectId, comments, listed);
  return (
    <ul className="rows comments latest-comments">
      {comments.map(({ id, objectId, author, createdAt, text }) => {
        const object = objects.get(objectId ?? '');
        return (
          <li key={id} className="v-comment">
            {object && <Link to={objectRoute(projectId, object)}>{nameObject(object)}</Link>}
            <small>
              {author.name} · {formatDateTime(createdAt, locale)}
            </small>
            <p className="written">{text}</p>
          </li>
        );
      })}
    </ul>
  );
}
