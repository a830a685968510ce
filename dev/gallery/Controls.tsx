/*
 * Shows the shared input elements: a search field, filter tabs and a form with one example of many
 * kinds of field and button. Search, status and length are controlled by React state, while the
 * other fields only have a default and keep what is typed in the DOM. Submitting is stopped, so
 * the page doesn't reload and lose these entries, and nothing is sent.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { DecimalField } from '../../src/core/ui/DecimalField.tsx';
import { FilterTabs } from '../../src/core/ui/FilterTabs.tsx';
import { SearchField } from '../../src/core/ui/SearchField.tsx';
import { TextArea } from '../../src/core/ui/TextArea.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';

export function Controls() {
  const { t } = useTexts();
  // Nothing is filtered by this text or by the status below. They only let the elements show what
  // was entered.
  const [search, setSearch] = useState('');
  // Has to be the value of one of the tabs, or none of them would match at the start.
  const [status, setStatus] = useState('ALL');
  // Kept as text, so a comma or a half-typed number survives. The start value has three digits
  // after the comma, one more than `places: 2` in the limits below, so the field begins with an
  // entry outside its limits.
  const [length, setLength] = useState('120,555');
  // The radio buttons exclude each other through their common name "mode". Cancel, refresh and
  // delete are of type "button", since a button in a form would otherwise submit it.
  return (
    <>
      <SearchField value={search} onChange={setSearch} label={t('searchKvz')} />
      <FilterTabs
        items={[
          { value: 'ALL', label: t('allStatuses') },
          { value: 'IN_PROGRESS', label: t('statuses.IN_PROGRESS') },
          { value: 'COMPLETED', label: t('statuses.COMPLETED') },
          { value: 'NEEDS_REVIEW', label: t('work.states.NEEDS_REVIEW') },
        ]}
        value={status}
        onChange={setStatus}
      />
      <form className="panel" onSubmit={(event) => event.preventDefault()}>
        <h2>{t('editKvz')}</h2>
        <label>
          {t('number')}
          <input defaultValue="12A07" />
        </label>
        <DecimalField
          label={t('cableLength')}
          value={length}
          onChange={setLength}
          limits={{ min: 0, max: 1000, places: 2 }}
          hint="0–1000"
        />
        <label>
          {t('updatedAt')}
          <input type="date" defaultValue="2026-03-02" />
        </label>
        <label>
          {t('assignEmployee')}
          <select defaultValue="">
            <option value="">{t('chooseEmployee')}</option>
            <option>Jana Vogt</option>
          </select>
        </label>
        <label>
          {t('commentText')}
          <TextArea placeholder={t('addComment')} />
        </label>
        <label>
          {t('photos.add')}
          <input type="file" accept="image/jpeg" />
        </label>
        <fieldset>
          <legend>{t('language')}</legend>
          <label>
            <input type="radio" name="mode" defaultChecked /> {t('auto')}
          </label>
          <label>
            <input type="radio" name="mode" /> {t('de')}
          </label>
          <label>
            <input type="radio" name="mode" disabled /> {t('ru')}
          </label>
        </fieldset>
        <label>
          <input type="checkbox" defaultChecked /> {t('cableLabelInstalled')}
        </label>
        <label>
          {t('locality')}
          <input disabled defaultValue="Nordstadt" />
        </label>
        <div className="actions">
          <button type="submit" className="primary">
            {t('save')}
          </button>
          <button type="button">{t('cancel')}</button>
          <button type="button" disabled>
            {t('refresh')}
          </button>
          <button type="button" className="danger">
            <Trash2 size={20} aria-hidden /> {t('delete')}
          </button>
        </div>
      </form>
    </>
  );
}
