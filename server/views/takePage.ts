import { Refusal } from '../Refusal.ts';

export interface PageOf<Row> {
  readonly items: Row[];
  /** Number of rows on all pages. */
  readonly total: number;
  readonly page: number;
  readonly pageSize: number;
}

/** One page of a list. Only the rows on this page are converted to views. */
export function pageOfViews<Row, View>(
  query: URLSearchParams,
  rows: Iterable<Row>,
  view: (row: Row) => View,
  pageSize?: number,
): PageOf<View> {
  const page = takePage(query, rows, pageSize);
  return { ...page, items: page.items.map(view) };
}

/** The rows of the page that the query parameter `page` asks for. */
export function takePage<Row>(query: URLSearchParams, rows: Iterable<Row>, pageSize = 25): PageOf<Row> {
  const page = Number(query.get('page') ?? 1);
  if (!Number.isInteger(page) || page < 1) throw new Refusal(400, 'VALIDATION_ERROR');
  const all = [...rows];
  const items = all.slice((page - 1) * pageSize, page * pageSize);
  return { items, total: all.length, page, pageSize };
}
