import { Refusal } from '../Refusal.ts';

export interface PageOf<Row> {
  readonly items: Row[];
  /** Of the whole list. */
  readonly total: number;
  readonly page: number;
  readonly pageSize: number;
}

/** The rows of the page that the address asks for. Only these are worth turning into what the client reads. */
export function takePage<Row>(query: URLSearchParams, rows: Iterable<Row>, pageSize = 25): PageOf<Row> {
  const page = Number(query.get('page') ?? 1);
  if (!Number.isInteger(page) || page < 1) throw new Refusal(400, 'VALIDATION_ERROR');
  const all = [...rows];
  const items = all.slice((page - 1) * pageSize, page * pageSize);
  return { items, total: all.length, page, pageSize };
}
