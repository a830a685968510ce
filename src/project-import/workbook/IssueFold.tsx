import { type ReactNode, useState } from 'react';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { IssueGroup } from './groupIssues.ts';
import { locateIssueSource } from './locateIssueSource.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import type { SheetList } from './sheetNames.ts';

interface Props {
  readonly group: IssueGroup;
  readonly session: ImportSession;
  readonly sheets: SheetList;
  readonly onOpenIssue: (issue: ImportIssue) => void;
  /** Actions for the whole group. */
  readonly children: ReactNode;
}

/** Lists the issues with the same code, a page at a time. */
export function IssueFold({ group, session, sheets, onOpenIssue, children }: Props) {
  const { t, tFirst } = useTexts();
  const { code, isCascading, issues } = group;
  const [startsOpen] = useState(issues[0]?.severity === 'ERROR' && !isCascading);
  const [chosenPage, setPage] = useState(1);
  const page = Math.min(chosenPage, Math.ceil(issues.length / PAGE_SIZE));
  const name = tFirst([`projectImport.excel.issueCodes.${code}`]) ?? code;
  const tag = isCascading ? ` · ${t('projectImport.excel.cascadingTag')}` : '';
  return (
    <CollapsibleSection onDemand open={startsOpen} title={`${name} ·\u00a0${issues.length}${tag}`}>
      {children}
      <ul className="rows import-found">
        {cutPage(issues, page).items.map(({ id, issue }) => (
          <IssueRow key={id} issue={issue} session={session} sheets={sheets} onOpen={onOpenIssue} />
        ))}
      </ul>
      <Pagination page={page} total={issues.length} onPage={setPage} />
    </CollapsibleSection>
  );
}

interface RowProps extends Pick<Props, 'session' | 'sheets'> {
  readonly issue: ImportIssue;
  readonly onOpen: (issue: ImportIssue) => void;
}

function IssueRow({ issue, session, sheets, onOpen }: RowProps) {
  const { t } = useTexts();
  const { sourceMetadata, sourceFilename } = session;
  const { sheet, row } = locateIssueSource(issue, sheets);
  const { field, fields } = readIssueDetails(issue);
  const rowName = `${t('projectImport.excel.row')} ${row}`;
  const place = [
    sourceMetadata.projectName || sourceFilename,
    sheet,
    ...(row === undefined ? [] : [rowName]),
    ...(field ? [field] : []),
  ];
  const placeInMessage = `${t('projectImport.excel.sheet')} ${sheet}, ${rowName}, ${field}: `;
  return (
    <li>
      <small>{place.join(' · ')}</small>
      <p>{cutStart(issue.message, placeInMessage)}</p>
      {fields[0] && (
        <small className="original">
          {t('projectImport.excel.original')}: <b>{fields[0].value || '—'}</b>
        </small>
      )}
      <button type="button" onClick={() => onOpen(issue)}>
        {t('projectImport.excel.edit')}
      </button>
    </li>
  );
}

/** Removes the place from the start of a message, since the row already shows it. */
function cutStart(message: string, start: string): string {
  return message.toLowerCase().startsWith(start.toLowerCase()) ? message.slice(start.length) : message;
}
