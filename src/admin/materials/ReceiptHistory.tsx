import { Trash2 } from 'lucide-react';
import { apiPath } from '../../core/api/apiPath.ts';
import type { CassetteReceipt } from '../../core/contracts/materials.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { ScrollIntoView } from '../../core/ui/ScrollIntoView.tsx';
import { HistoryRow } from '../../editing/history/HistoryRow.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { StockQuery } from './useNewDrum.ts';
import { useStockRemoval } from './useStockRemoval.ts';

interface Props {
  readonly receipts: readonly CassetteReceipt[];
  readonly query: StockQuery;
  readonly isAdmin: boolean;
  readonly onRefused: () => void;
}

export function ReceiptHistory({ receipts, query, isAdmin, onRefused }: Props) {
  const { t } = useTexts();
  const removal = useStockRemoval<CassetteReceipt>({
    query,
    rowsOf: ({ cassettes }) => cassettes.receipts,
    pathOf: ({ id }) => apiPath`/materials/cassettes/receipts/${id}`,
    onRefused,
  });
  return (
    <section ref={removal.list} tabIndex={-1} className="panel">
      <h2>{t('materials.cassettes.receiptsHistory')}</h2>
      {removal.error && (
        <ScrollIntoView>
          <ErrorAlert error={removal.error} />
        </ScrollIntoView>
      )}
      {receipts.length === 0 ? (
        <p>{t('materials.cassettes.noReceipts')}</p>
      ) : (
        <ul className="rows">
          {receipts.map((receipt) => (
            <HistoryRow
              key={receipt.id}
              title={`+${receipt.quantity}`}
              person={receipt.createdBy?.name}
              date={receipt.createdAt}
              actions={
                isAdmin && (
                  <IconButton icon={Trash2} label={t('delete')} onPress={() => removal.ask(receipt)} />
                )
              }
            >
              {receipt.note && <p className="written">{receipt.note}</p>}
            </HistoryRow>
          ))}
        </ul>
      )}
      {removal.asked && (
        <ConfirmDialog
          title={t('materials.cassettes.deleteReceiptConfirm')}
          busy={removal.isPending}
          onConfirm={removal.confirm}
          onCancel={() => removal.ask(undefined)}
        >
          <p>+{removal.asked.quantity}</p>
        </ConfirmDialog>
      )}
    </section>
  );
}
