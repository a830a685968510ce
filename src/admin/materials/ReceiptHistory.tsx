import { Trash2 } from 'lucide-react';
import { apiPath } from '../../core/api/apiPath.ts';
import type { CassetteReceipt } from '../../core/contracts/materials.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { IntoView } from '../../core/ui/IntoView.tsx';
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
        <IntoView>
          <ErrorAlert error={removal.error} />
        </IntoView>
      )}
      {receipts.length === 0 ? (
        <p>{t('materials.cassettes.noReceipts')}</p>
      ) : (
        <ul className="rows">
          {receipts.map((receipt) => (
            <li key={receipt.id}>
              <div className="grow">
                <b>+{receipt.quantity}</b>
                <p className="soft">
                  {new Date(receipt.createdAt).toLocaleString()}
                  {receipt.createdBy && ` · ${receipt.createdBy.name}`}
                </p>
                {receipt.note && <p>{receipt.note}</p>}
              </div>
              {isAdmin && (
                <IconButton icon={Trash2} label={t('delete')} onPress={() => removal.ask(receipt)} />
              )}
            </li>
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
