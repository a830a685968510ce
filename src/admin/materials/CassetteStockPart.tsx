import { TriangleAlert } from 'lucide-react';
import type { CassetteStock } from '../../core/contracts/materials.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ReceiptHistory } from './ReceiptHistory.tsx';
import { AdditionToggle, StockForm } from './StockForm.tsx';
import type { StockQuery } from './useNewDrum.ts';
import type { NewReceipt } from './useNewReceipt.ts';

interface Props {
  readonly cassettes: CassetteStock;
  readonly query: StockQuery;
  readonly isAdmin: boolean;
  /** The project whose usage is highlighted. */
  readonly projectId: string;
  readonly newReceipt: NewReceipt;
}

export function CassetteStockPart({ cassettes, query, isAdmin, projectId, newReceipt }: Props) {
  const { t } = useTexts();
  const { isOverdrawn, usageByProject } = cassettes;
  return (
    <>
      <div className="stock-tools">
        <AdditionToggle addition={newReceipt} label={t('materials.addCassettes')} />
      </div>
      <ReceiptForm newReceipt={newReceipt} />
      <FactList
        className={`panel stock-sum ${isOverdrawn ? 'stock-overdrawn' : ''}`}
        facts={[
          [t('materials.cassettes.received'), cassettes.totalReceived],
          [t('materials.cassettes.usedKvz'), `− ${cassettes.usedInKvz}`],
          [t('materials.cassettes.usedMuffen'), `− ${cassettes.usedInMuffen}`],
          [t('materials.cassettes.remaining'), cassettes.remainingCassettes],
        ]}
      />
      {isOverdrawn && (
        <p role="alert" className="with-icon">
          <TriangleAlert size={20} aria-hidden />
          {t('materials.cassettes.overdrawnWarning')}
        </p>
      )}
      <div className="stock-columns">
        <section className="panel">
          <h2>{t('materials.cassettes.usageByProject')}</h2>
          {usageByProject.length === 0 ? (
            <p>{t('ui339.empty')}</p>
          ) : (
            <ul className="rows">
              {usageByProject.map((usage) => (
                <li key={usage.projectId} className={usage.projectId === projectId ? 'stock-own' : undefined}>
                  <div className="grow">
                    <b>{usage.projectName}</b>
                    <p className="soft">
                      KVz: {usage.kvzCassettes} · {t('muffen')}: {usage.muffeCassettes} ·{' '}
                      {t('materials.cassettes.total')}: {usage.totalProjectCassettes}
                    </p>
                  </div>
                </li>
              ))}
            </ul>
          )}
        </section>
        <ReceiptHistory
          receipts={cassettes.receipts}
          query={query}
          isAdmin={isAdmin}
          onRefused={newReceipt.forgetSaved}
        />
      </div>
    </>
  );
}

function ReceiptForm({ newReceipt }: { readonly newReceipt: NewReceipt }) {
  const { t } = useTexts();
  const { form } = newReceipt;
  return (
    <StockForm
      addition={newReceipt}
      title={t('materials.addCassettes')}
      canSave={form.values.quantity.trim() !== ''}
    >
      <DecimalField
        label={t('materials.fields.quantity')}
        {...form.number('quantity')}
        placeholder="50"
        required
      />
      <TextField
        label={t('materials.fields.note')}
        {...form.text('note')}
        maxLength={1000}
        autoComplete="off"
      />
    </StockForm>
  );
}
