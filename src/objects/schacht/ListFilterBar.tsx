import { SearchField } from '../../core/ui/SearchField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ListFilter } from './useListFilter.ts';

/** The search and the sorting of the list of manholes. */
export function ListFilterBar({ filter }: { readonly filter: ListFilter }) {
  const { t } = useTexts();
  return (
    <div className="list-filter">
      <SearchField label={t('network.searchSchachts')} value={filter.search} onChange={filter.setSearch} />
      <select
        aria-label={t('sort')}
        value={filter.sort}
        onChange={({ target }) => filter.setSort(target.value)}
      >
        <option value="number">{t('network.schachtNumber')}</option>
        <option value="address">{t('address')}</option>
        <option value="updatedAt">{t('updatedAt')}</option>
      </select>
      <select
        aria-label={t('order')}
        value={filter.order}
        onChange={({ target }) => filter.setOrder(target.value)}
      >
        <option value="asc">{t('ascending')}</option>
        <option value="desc">{t('descending')}</option>
      </select>
    </div>
  );
}
