import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { DrumStatus } from '../../core/contracts/enumerations.ts';
import type { CableDrum, DrumStatusInput, MaterialsSummary } from '../../core/contracts/materials.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { ScrollIntoView } from '../../core/ui/ScrollIntoView.tsx';
import { useRetainedRows } from '../../core/ui/useRetainedRows.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { DrumCard } from './DrumCard.tsx';
import { DrumForm } from './DrumForm.tsx';
import { AdditionToggle } from './StockForm.tsx';
import type { NewDrum, StockQuery } from './useNewDrum.ts';
import { useStockRemoval } from './useStockRemoval.ts';

interface Props {
  readonly stock: MaterialsSummary;
  readonly query: StockQuery;
  readonly isAdmin: boolean;
  /** Lists only drums with this number of fibres; all drums if undefined. */
  readonly rezizCount: number | undefined;
  readonly onRezizCount: (rezizCount: number | undefined) => void;
  readonly newDrum: NewDrum;
}

export function DrumStockPart({ stock, query, isAdmin, rezizCount, onRezizCount, newDrum }: Props) {
  const { t } = useTexts();
  const change = useServerWrite('stock', { isList: true });
  const removal = useStockRemoval<CableDrum>({
    query,
    rowsOf: ({ drums }) => drums,
    pathOf: ({ id }) => drumPath(id),
    onRefused: newDrum.forgetSaved,
  });
  useReturningFocus(removal.list, change.isPending);
  // The service sorts drums by state, but a changed drum stays in place until the filter or the number of drums
  // changes.
  const shown = useRetainedRows(
    stock.drums,
    stock.drums.filter((drum) => rezizCount === undefined || drum.rezizCount === rezizCount),
    `${rezizCount} ${stock.drums.length}`,
  );

  // The list is still filtered after the last active drum with the chosen number is gone, so the number keeps a button.
  const isChosenGone =
    rezizCount !== undefined && !stock.byRezizCount.some((entry) => entry.rezizCount === rezizCount);

  function setStatus({ id, version }: CableDrum, status: DrumStatus) {
    const search = searchChange(query, ({ drums }) => drums.find((drum) => drum.id === id));
    change.mutate(serverWrite<DrumStatusInput>('PATCH', drumPath(id), { version, status }, search), {
      onError: newDrum.forgetSaved,
    });
  }

  return (
    <>
      <div className="stock-tools">
        <div className="stock-chips">
          <ChoiceButtons
            label={t('materials.rezizFilterLabel')}
            items={[
              { value: 'all', label: `${t('materials.filterAll')} (${stock.drums.length})` },
              ...stock.byRezizCount.map((entry) => ({
                value: String(entry.rezizCount),
                label: `${entry.rezizCount}F (${formatMetres(entry.remainingMeters)})`,
              })),
              ...(isChosenGone ? [{ value: String(rezizCount), label: `${rezizCount}F` }] : []),
            ]}
            value={String(rezizCount ?? 'all')}
            onChange={(chosen) => onRezizCount(chosen === 'all' ? undefined : Number(chosen))}
          />
        </div>
        <AdditionToggle addition={newDrum} label={t('materials.addDrum')} isQuiet />
      </div>
      <DrumForm newDrum={newDrum} />
      {change.error && (
        <ScrollIntoView>
          <ErrorAlert error={change.error} />
        </ScrollIntoView>
      )}
      {removal.error && (
        <ScrollIntoView>
          <ErrorAlert error={removal.error} />
        </ScrollIntoView>
      )}
      <section ref={removal.list} tabIndex={-1} aria-label={t('materials.tabs.drums')}>
        {shown.length === 0 ? (
          <p>{t('materials.emptyDrums')}</p>
        ) : (
          <ul className="stock-drums">
            {shown.map((drum) => (
              <li key={drum.id}>
                <DrumCard
                  drum={drum}
                  isAdmin={isAdmin}
                  isChanging={change.isRunning(drumPath(drum.id))}
                  onStatus={(status) => setStatus(drum, status)}
                  onRemove={() => removal.ask(drum)}
                />
              </li>
            ))}
          </ul>
        )}
      </section>
      {removal.asked && (
        <ConfirmDialog
          title={t('materials.deleteDrumConfirm', { number: removal.asked.drumNumber })}
          busy={removal.isPending}
          onConfirm={removal.confirm}
          onCancel={() => removal.ask(undefined)}
        >
          <LaidFromDrum drum={removal.asked} />
        </ConfirmDialog>
      )}
    </>
  );
}

/** Warns that the lengths laid from a drum disappear from the stock together with the drum. */
function LaidFromDrum({ drum: { usedMeters, usages } }: { readonly drum: CableDrum }) {
  const { t } = useTexts();
  if (usedMeters === 0 && usages.length === 0) return null;
  return (
    <p className="work-warning">
      {t('materials.usedLabel')}: {formatMetres(usedMeters)} ·{' '}
      {t('materials.usagesSummary', { count: usages.length })}
    </p>
  );
}

function drumPath(id: string) {
  return apiPath`/materials/drums/${id}`;
}
