import { memo, useContext } from 'react';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useImportInput } from '../shared/useImportInput.ts';
import { saveExcelCorrectionsBatch } from '../wizard/workbookClient.ts';
import { BatchConfirm } from './BatchConfirm.tsx';
import { canConfirmTogether, confirmRows, type IssueGroup } from './groupIssues.ts';
import { IssueFold } from './IssueFold.tsx';
import type { SheetList } from './sheetNames.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

interface Props {
  readonly session: ImportSession;
  readonly groups: readonly IssueGroup[];
  readonly sheets: SheetList;
  readonly writes: WorkbookWrites;
  readonly onOpenIssue: (issue: ImportIssue) => void;
}

/** The group that the user is about to confirm. */
interface Batch {
  readonly code: string;
  readonly reason: string;
}

/**
 * Lists the issues by code, with links to their rows. Issues that only need a confirmation are confirmed together.
 */
export const IssueGroups = memo(function IssueGroups({
  session,
  groups,
  sheets,
  writes,
  onOpenIssue,
}: Props) {
  const [opened, setBatch, forgetSent] = useImportInput<Batch | undefined>(
    'batch',
    () => undefined,
    holdsReason,
  );
  const isLeft = ({ code }: ImportIssue) => code === opened?.code;
  // Another user may have resolved the whole group.
  const batch = [session.errors, session.warnings, session.infos].some((issues) => issues.some(isLeft))
    ? opened
    : undefined;
  const hasReason = holdsReason(batch);

  /**
   * Whether the user has entered a reason in a form that is still shown. Another panel may have resolved its group.
   */
  function holdsReason(typed: Batch | undefined): boolean {
    const isShown = groups.some((group) => group.code === typed?.code && canConfirmTogether(group, sheets));
    return isShown && typed?.reason.trim() !== '';
  }
  const { askBefore } = useContext(LeaveGuardContext);

  function confirm({ issues }: IssueGroup, reason: string) {
    const edits = [...confirmRows(issues, sheets)];
    if (edits.length === 0) return;
    void writes.write(
      'projectImport.excel.saved',
      (id, state) => saveExcelCorrectionsBatch(id, { ...state, edits, reason }),
      forgetSent,
    );
  }

  if (groups.length === 0) return <EmptyState />;
  return groups.map((group) => {
    const { code, issues } = group;
    return (
      <IssueFold key={code} group={group} session={session} sheets={sheets} onOpenIssue={onOpenIssue}>
        {canConfirmTogether(group, sheets) && (
          <BatchConfirm
            count={issues.length}
            reason={batch?.code === code ? batch.reason : undefined}
            canWrite={writes.canWrite}
            onOpen={() => askBefore(() => setBatch({ code, reason: '' }), hasReason)}
            onReason={(reason) => setBatch({ code, reason })}
            onClose={() => setBatch(undefined)}
            onConfirm={(reason) => confirm(group, reason)}
          />
        )}
      </IssueFold>
    );
  });
});
