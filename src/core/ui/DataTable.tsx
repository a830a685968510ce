import type { MouseEvent, ReactNode } from 'react';

export interface DataColumn<Row> {
  readonly label: string;
  readonly render: (row: Row) => ReactNode;
}

interface Props<Row> {
  readonly rows: readonly Row[];
  readonly columns: readonly DataColumn<Row>[];
  /** Asked for by a click anywhere in a row; its link does the same for the keyboard. */
  readonly onOpen?: (row: Row) => void;
}

/** A list on a wide screen; on a narrow one the page shows cards instead. */
export function DataTable<Row extends { readonly id: string }>({ rows, columns, onOpen }: Props<Row>) {
  return (
    <div className="v-desktop-only">
      <table className="v-data-table">
        <thead>
          <tr>
            {columns.map((column) => (
              <th key={column.label} scope="col">
                {column.label}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <tr key={row.id} onClick={onOpen && ((event) => isBesideControls(event) && onOpen(row))}>
              {columns.map((column) => (
                <td key={column.label}>{column.render(row)}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

/** Links and buttons in a row act for themselves. */
function isBesideControls({ target }: MouseEvent): boolean {
  return target instanceof Element && !target.closest('a, button');
}
