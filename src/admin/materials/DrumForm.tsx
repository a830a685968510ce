import { DRUM_REZIZ_COUNTS } from '../../core/contracts/materials.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { StockForm } from './StockForm.tsx';
import type { NewDrum } from './useNewDrum.ts';

export function DrumForm({ newDrum }: { readonly newDrum: NewDrum }) {
  const { t } = useTexts();
  const { form } = newDrum;
  const { drumNumber, initialMeters, rezizCount } = form.values;
  const countLabel = t('materials.fields.rezizCount');
  return (
    <StockForm
      addition={newDrum}
      title={t('materials.addDrum')}
      canSave={drumNumber.trim() !== '' && initialMeters.trim() !== ''}
    >
      <TextField
        label={t('materials.fields.drumNumber')}
        {...form.text('drumNumber')}
        placeholder="DR-288-01"
        maxLength={120}
        autoComplete="off"
        required
      />
      <DecimalField
        label={t('materials.fields.initialMeters')}
        {...form.number('initialMeters')}
        placeholder="4057"
        required
      />
      <div className="stock-fibres">
        <label>
          {countLabel}
          <select {...form.text('rezizCount')}>
            {DRUM_REZIZ_COUNTS.map((count) => (
              <option key={count} value={count}>
                {count}F
              </option>
            ))}
          </select>
        </label>
        <ChoiceButtons
          label={countLabel}
          items={DRUM_REZIZ_COUNTS.map((count) => ({ value: String(count), label: `${count}F` }))}
          value={rezizCount}
          onChange={(count) => form.change({ rezizCount: count })}
        />
      </div>
      <TextField
        label={t('materials.fields.supplier')}
        {...form.text('supplier')}
        maxLength={200}
        autoComplete="off"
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
