import { type RefObject, useCallback, useRef } from 'react';
import { useNavigate } from 'react-router';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { ProgressBar } from '../../core/ui/ProgressBar.tsx';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CompactWorkWarnings } from '../remaining/CompactWorkWarnings.tsx';
import type { CommentForm } from './CommentBlock.tsx';
import { chooseBlocks } from './chooseBlocks.ts';
import type { CommentScopeKey } from './commentScopes.ts';
import { JumpBar } from './JumpBar.tsx';
import type { BlockProps, ObjectWork } from './ObjectWork.ts';
import { WorkBlock } from './WorkBlock.tsx';
import { WorkHeader, type WorkHeaderProps } from './WorkHeader.tsx';

interface Props extends Omit<BlockProps, 'onComment'> {
  readonly identity: OfflineIdentity;
  /** The section that the URL asks for. If absent, everything is shown on one page. */
  readonly section: string | undefined;
  /** Whether this is the page of an object, cable or splice, and not part of the device screen. */
  readonly isRoute: boolean;
}

/** The work at one object: one section, or everything. */
export function ObjectWorkView({ identity, section, isRoute, ...props }: Props) {
  const { t } = useTexts();
  const { object, snapshot, cable, assignment, remaining } = props.work;
  const commentForm = useRef<CommentForm>(null);
  const onComment = useCommentStart(props.work, commentForm, isRoute);
  const part = cable ? 'cable' : assignment && 'assignment';
  const isHouse = isHouseDistribution(object, snapshot);
  const blocks = chooseBlocks({ kind: object.kind, isHouseDistribution: isHouse, section, part });
  const isWhole = section === undefined;
  // Only the pages of cables and splices have no sections. `FieldView` has already rendered their heading.
  const Header = isRoute && isWhole ? PartHeader : WorkHeader;
  // The splices of a closure have a header of their own.
  const hasHeader = section !== 'splice-map' || object.kind !== 'Muffe';
  return (
    <>
      {hasHeader && <Header work={props.work}>{isWhole && <CompactWorkWarnings work={remaining} />}</Header>}
      {isWhole && !part && object.kind !== 'Kvz' && (
        <>
          {!isHouse && <JumpBar kind={object.kind} />}
          <h2 id="field-installation">{t('fieldPlan.installation')}</h2>
        </>
      )}
      {blocks.length === 0 && <ConnectionRequiredNotice />}
      {blocks.map((block) => (
        <WorkBlock
          key={block}
          {...props}
          block={block}
          identity={identity}
          section={section}
          commentForm={commentForm}
          onComment={onComment}
        />
      ))}
    </>
  );
}

/** Names the object at which a cable or splice is worked on. */
function PartHeader({ work, children }: WorkHeaderProps) {
  const { t } = useTexts();
  const { label, kind, address, progress } = work.object;
  return (
    <section className="panel">
      <p>
        <b>{nameObject({ label, kind })}</b> · {cleanLabel(address, '—')}{' '}
        <RecordBadge isPending={work.remaining.local} />
      </p>
      <ProgressBar value={progress.percent} label={t('remaining.objectProgress')} />
      {children}
    </section>
  );
}

/** Returns a function that opens the comment form: on this page, or else on the object's comments page. */
function useCommentStart(
  { object, stored }: ObjectWork,
  commentForm: RefObject<CommentForm | null>,
  isRoute: boolean,
) {
  const navigate = useNavigate();
  const path = objectPath(stored.project.id, object.kind, object.id);
  return useCallback(
    (scope: CommentScopeKey) => {
      if (commentForm.current) commentForm.current.begin(scope);
      else if (isRoute) {
        void navigate(`${path}/comments?scope=${encodeURIComponent(scope)}&focusComment=1`);
      }
    },
    [navigate, path, commentForm, isRoute],
  );
}
