import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ApiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import type { MaterialsSummary } from '../../core/contracts/materials.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import type { StockQuery } from './useNewDrum.ts';

interface Options<Row> {
  readonly query: StockQuery;
  readonly rowsOf: (stock: MaterialsSummary) => readonly Row[];
  readonly pathOf: (row: Row) => ApiPath;
  readonly onRefused: () => void;
}

/**
 * Removes a row from a list of the stock after a confirmation. The row's button disappears, so the list takes the
 * focus.
 */
export function useStockRemoval<Row extends { readonly id: string }>(options: Options<Row>) {
  const { query, rowsOf, pathOf, onRefused } = options;
  const { mutate, isPending, error } = useServerWrite('stock');
  const [asked, setAsked] = useState<Row>();
  const list = useRef<HTMLElement>(null);

  function confirm() {
    if (!asked) return;
    const isGone = (stock: MaterialsSummary) => rowsOf(stock).every(({ id }) => id !== asked.id);
    mutate(serverWrite<EmptyInput>('DELETE', pathOf(asked), {}, searchChange(query, isGone)), {
      onSuccess(_answer, isLate) {
        if (isLate) return;
        flushSync(() => setAsked(undefined));
        list.current?.focus({ preventScroll: true });
      },
      onError() {
        setAsked(undefined);
        onRefused();
      },
    });
  }

  return { list, asked, ask: setAsked, confirm, isPending, error };
}
