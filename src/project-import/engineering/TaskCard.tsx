import { CircleCheck, Info, ShieldAlert, TriangleAlert } from 'lucide-react';
import type { EngineeringGroup, EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import '../review/review.css';
import { useTexts } from '../../translations/useTexts.ts';
import { DeferForm } from './DeferForm.tsx';
import { describeSource, describeTask, isEditorFirst, nameEditorButton, textOf } from './describeTask.ts';
import type { EditorProps } from './EditorProps.ts';
import { HeldImpact } from './HeldImpact.tsx';
import type { OpenedEditor } from './openedEditor.ts';
import { fixesOf } from './taskFixes.ts';
import type { TaskFixes } from './useTaskFixes.ts';

interface Props {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  readonly group: EngineeringGroup;
  readonly fixes: TaskFixes;
  /** Whether this is the first open task and nothing else is being edited. Its main button is then highlighted. */
  readonly isNext: boolean;
  readonly isDeferring: boolean;
  readonly onDefer: (isDeferring: boolean) => void;
  readonly onDeferred: EditorProps['onApplied'];
  readonly onOpenEditor: (editor: OpenedEditor) => void;
  readonly onOpenRows: (task: EngineeringGroup, sheet: string) => void;
}

const looks = {
  BLOCKER: { Icon: ShieldAlert, look: 'is-conflict', badge: 'needs_review' },
  REVIEW_REQUIRED: { Icon: TriangleAlert, look: '', badge: 'pending' },
  INFO: { Icon: Info, look: 'is-info', badge: '' },
} as const;
const settled = { Icon: CircleCheck, look: 'is-settled', badge: 'completed' } as const;

/** Shows a task: the problem, the ways to resolve it, and where it comes from. */
export function TaskCard(props: Props) {
  const { group, review, online, fixes, isNext, isDeferring, onDefer, onOpenEditor, onOpenRows } = props;
  const { t } = useTexts();
  const { id, severity, resolutionState, objectRef, allowedEditor, deferred } = group;
  const { title, description, cause } = describeTask(group);
  const { Icon, look } = resolutionState === 'RESOLVED' ? settled : looks[severity];
  const { canSend } = fixes;
  const isFixHeld = fixes.heldWish?.groupId === id;
  const isFilled = isNext && !isDeferring;
  const offered = fixesOf(group, review.workspace);
  const hasEditor = allowedEditor !== 'INFO_ONLY';
  const isEditorFilled = isFilled && hasEditor && isEditorFirst(group);
  const hasOtherWay = offered.length > 0 || hasEditor;
  // A task that only needs a confirmation doesn't link to the workbook's rows, unless there is no other way to
  // resolve it.
  const needsRows = severity === 'BLOCKER' || !hasOtherWay;
  const sources = needsRows ? group.sourceTrace.filter(({ rows }) => rows.length > 0) : [];
  const address = objectRef.address ? ` (${objectRef.address})` : '';
  return (
    <article tabIndex={-1} className={`panel import-finding ${look}`}>
      <div className="heading">
        <h4>
          <Icon size={20} aria-hidden />
          {title}
        </h4>
        <Badges group={group} />
      </div>
      <p className="soft">
        {t('projectImport.engineering.fields.object')}: {objectRef.label}
        {address} · {t('projectImport.engineering.fields.affected')}: {group.affectedConnectionsCount}
      </p>
      {description && <p>{description}</p>}
      {cause && (
        <p>
          {t('projectImport.engineering.fields.cause')}: {cause}
        </p>
      )}
      {group.relatedObjects.length > 0 && (
        <ul className="import-task-related">
          {group.relatedObjects.slice(0, 6).map((related) => (
            <li key={`${related.role} ${related.id}`}>
              {related.role}: {related.label}
            </li>
          ))}
        </ul>
      )}
      {resolutionState !== 'RESOLVED' && group.dependsOnGroupIds.length > 0 && (
        <p className="work-warning">{t('projectImport.engineering.dependsOnRoot')}</p>
      )}
      {deferred && (
        <p className="soft">{t('projectImport.engineering.deferredNote', { reason: deferred.reason })}</p>
      )}
      <div className="actions">
        {offered.map(({ name, values }, at) => (
          <RunButton
            key={name}
            className={isFilled && !isEditorFilled && at === 0 ? 'primary' : undefined}
            disabled={!canSend}
            onClick={() => void fixes.checkAfresh({ groupId: id, name })}
          >
            {t(`projectImport.engineering.actions.${name}`, values)}
          </RunButton>
        ))}
        {hasEditor && (
          <RunButton
            className={isEditorFilled ? 'primary' : undefined}
            disabled={!canSend}
            onClick={() =>
              onOpenEditor({ kind: allowedEditor, target: group.editorTargetId ?? objectRef.id, groupId: id })
            }
          >
            {t(nameEditorButton(group))}
          </RunButton>
        )}
        {sources.map(({ sheet }, at) => (
          <RunButton
            key={sheet}
            className={isFilled && !hasOtherWay && severity !== 'INFO' && at === 0 ? 'primary' : undefined}
            disabled={!online}
            onClick={() => onOpenRows(group, sheet)}
          >
            {sources.length > 1 && `${sheet}: `}
            {t('projectImport.excel.edit')}
          </RunButton>
        ))}
        {severity !== 'INFO' && group.allowedActions.includes('DEFER_GROUP') && (
          <RunButton aria-expanded={isDeferring} disabled={!canSend} onClick={() => onDefer(!isDeferring)}>
            {t('projectImport.engineering.actions.defer')}
          </RunButton>
        )}
      </div>
      {isFixHeld && <HeldImpact work={fixes} isBrief />}
      {isDeferring && <DeferForm {...props} />}
      <div className="import-task-folds">
        {group.childIssues.length > 0 && <ChildIssues issues={group.childIssues} />}
        {group.sourceTrace.length > 0 && (
          <CollapsibleSection title={t('projectImport.engineering.sourceFileData')} onDemand>
            <ul className="import-task-lines">
              {group.sourceTrace.map((source) => (
                <li key={describeSource(source)}>{describeSource(source)}</li>
              ))}
            </ul>
          </CollapsibleSection>
        )}
      </div>
    </article>
  );
}

function Badges({ group: { severity, resolutionState, cascadingIssueCount } }: Pick<Props, 'group'>) {
  const { t } = useTexts();
  const isResolved = resolutionState === 'RESOLVED';
  const isWaiting = resolutionState === 'DEFERRED' || resolutionState === 'BLOCKED_BY_DEPENDENCY';
  return (
    <span className="import-finding-badges">
      {isResolved && severity !== 'INFO' ? (
        <span className="badge completed">{t('projectImport.engineering.state.RESOLVED')}</span>
      ) : (
        <span className={`badge ${looks[severity].badge}`}>
          {t(`projectImport.engineering.severity.${severity}`)}
        </span>
      )}
      {isWaiting && <span className="badge">{t(`projectImport.engineering.state.${resolutionState}`)}</span>}
      {cascadingIssueCount > 0 && (
        <span className="badge">
          {t('projectImport.engineering.groupedIssues', { count: cascadingIssueCount + 1 })}
        </span>
      )}
    </span>
  );
}

const MOST_CHILD_ISSUES = 30;

function ChildIssues({ issues }: { readonly issues: EngineeringGroup['childIssues'] }) {
  const { t } = useTexts();
  return (
    <CollapsibleSection
      title={t('projectImport.engineering.showChildIssues', { count: issues.length })}
      onDemand
    >
      <ul className="import-task-lines">
        {issues.slice(0, MOST_CHILD_ISSUES).map(({ objectLabel, messageKey, messageParams, message }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two issues can have the same text
          <li key={at}>
            <b>{objectLabel}</b> — {textOf(messageKey, messageParams) ?? message}
          </li>
        ))}
      </ul>
    </CollapsibleSection>
  );
}
