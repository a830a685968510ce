import type { MouseEvent, ReactNode } from 'react';

export interface DataColumn<Row> {
  readonly label: string;
  readonly render: (row: Row) => ReactNode;
}

interface Props<Row> {
  readonly rows: readonly Row[];
  readonly columns: readonly DataColumn<Row>[];
  /** Called for a click anywhere in a row. For the keyboard, each row also needs a link that does the same. */
  readonly onOpen?: (row: Row) => void;
}

/** A list on wide screens. On narrow screens, the page shows cards instead. */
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

/** Whether the click hit the row itself, not a link or button in it, and didn't end a selection of text. */
function isBesideControls({ target }: MouseEvent): boolean {
  return target instanceof Element && !target.closest('a, button') && !window.getSelection()?.toString();
}
