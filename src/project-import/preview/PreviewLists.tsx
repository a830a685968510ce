import { memo, useDeferredValue, useState } from 'react';
import { ConnectionType } from '../../core/contracts/enumerations.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import type { PreviewIndex } from './indexPreview.ts';
import { type ListView, PreviewResults } from './PreviewResults.tsx';

interface Props {
  readonly index: PreviewIndex;
  readonly onShowInPdf: ShowInPdf | undefined;
}

/** Lists the objects of the future project, one kind at a time. */
export const PreviewLists = memo(function PreviewLists({ index, onShowInPdf }: Props) {
  const { t } = useTexts();
  const [view, setView] = useState<ListView>({ tab: 'kvz', search: '', kvzFilter: '', cableFilter: '' });
  // Deferred, so that typing stays responsive while the list is filtered.
  const shown = useDeferredValue(view);
  const { tab, search, kvzFilter, cableFilter } = view;
  const change = (next: Partial<ListView>) => setView({ ...view, ...next });
  return (
    <section className="import-preview">
      <FilterTabs
        label={t('projectImport.preview.metricsTitle')}
        items={[
          { value: 'kvz', label: t('projectImport.preview.tabs.kvz') },
          { value: 'muffe', label: t('projectImport.preview.tabs.muffe') },
          { value: 'popEvs', label: t('projectImport.preview.tabs.popEvs') },
          { value: 'cables', label: t('projectImport.preview.tabs.cables') },
        ]}
        value={tab}
        onChange={(chosen) => change({ tab: chosen, search: '' })}
      />
      <div className={`import-filter ${tab === 'kvz' || tab === 'cables' ? 'has-choice' : ''}`}>
        <DebouncedSearchField
          key={tab}
          label={t('projectImport.preview.searchPlaceholder')}
          value={search}
          onChange={(typed) => change({ search: typed })}
        />
        {tab === 'kvz' && (
          <FilterSelect
            label={t('projectImport.labels.kvzFilter')}
            allLabel={t('projectImport.preview.filterAll')}
            value={kvzFilter}
            onChange={(chosen) => change({ kvzFilter: chosen })}
            options={[
              { value: 'DIRECT', label: t('projectImport.preview.directFromPop') },
              { value: 'MUFFE', label: t('projectImport.preview.viaMuffe') },
            ]}
          />
        )}
        {tab === 'cables' && (
          <FilterSelect
            label={t('projectImport.labels.cableFilter')}
            allLabel={t('projectImport.preview.filterAll')}
            value={cableFilter}
            onChange={(chosen) => change({ cableFilter: chosen })}
            options={ConnectionType.options.map((type) => ({
              value: type,
              label: type === 'KVZ_TO_KVZ' ? 'KVZ_TO_KVZ (LOOP)' : type,
            }))}
          />
        )}
      </div>
      <PreviewResults view={shown} index={index} onShowInPdf={onShowInPdf} />
    </section>
  );
});
