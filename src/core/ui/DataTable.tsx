import type { ReactNode } from 'react';

export interface DataColumn<Row> {
  readonly label: string;
  readonly render: (row: Row) => ReactNode;
}

interface Props<Row> {
  readonly rows: readonly Row[];
  readonly columns: readonly DataColumn<Row>[];
}

/** A list on a wide screen; on a narrow one the page shows cards instead. */
export function DataTable<Row extends { readonly id: string }>({ rows, columns }: Props<Row>) {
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
            <tr key={row.id}>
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
