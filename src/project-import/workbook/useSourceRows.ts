import { withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { type ExcelRow, ExcelRowPage } from '../../core/contracts/importWorkbook.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { excelRowsPath } from '../wizard/excelRows.ts';
import { importPath } from '../wizard/importPath.ts';
import { useStandingPart } from '../wizard/useImportPart.ts';
import type { RowView } from './rowView.ts';

/**
 * A row with the labels from its own answer. In the answer for another row, the same number may be the id of a cable
 * instead of a tube.
 */
export type LabelledRow = ExcelRow & Pick<ExcelRowPage, 'referenceLabels'>;

/** Reads the rows that the view shows: a page of a sheet, or a few separate rows. */
export function useSourceRows(
  session: ImportSession,
  { sheet, offset, search, onlyRows }: Pick<RowView, 'sheet' | 'offset' | 'search' | 'onlyRows'>,
) {
  const below =
    onlyRows.length === 0
      ? [excelRowsPath({ sheet, offset, search })]
      : onlyRows.map((row) => excelRowsPath({ sheet, offset: 0, row }));
  const paths = below.map((path) => importPath(session.sessionId, path));
  const name = withQuery(importPath(session.sessionId, excelRowsPath({ sheet, offset, search })), {
    rows: onlyRows.join() || undefined,
  });
  const key = queryKeys.importPart(name, session.version, session.normalizedModelHash);
  return useStandingPart(session, key, async ({ signal }) => {
    const pages = await Promise.all(
      paths.map((path) => apiFetch(path, { signal, timeoutMs: LONG_REQUEST_TIMEOUT_MS })),
    );
    return { sheet, page: joinPages(pages.map((page) => readAnswer(ExcelRowPage, page))) };
  });
}

function joinPages(pages: readonly ExcelRowPage[]) {
  const [first] = pages;
  if (first === undefined) throw new Error('There is always a page');
  return {
    ...first,
    rows: pages.flatMap(({ rows, referenceLabels }) =>
      rows.map((row): LabelledRow => ({ ...row, referenceLabels })),
    ),
    corrections: pages.flatMap(({ corrections }) => corrections),
    suggestions: pages.flatMap(({ suggestions }) => suggestions),
    addedRows: pages.flatMap(({ addedRows }) => addedRows),
  };
}
