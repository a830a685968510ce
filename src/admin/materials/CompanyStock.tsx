import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { materialsQuery } from '../../editing/cables/materialsQuery.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CassetteStockPart } from './CassetteStockPart.tsx';
import { DrumStockPart } from './DrumStockPart.tsx';
import { StockFigures } from './StockFigures.tsx';
import { useNewDrum } from './useNewDrum.ts';
import { useNewReceipt } from './useNewReceipt.ts';

type Tab = 'drums' | 'cassettes';

export function CompanyStock({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const [search, setSearch] = useSearchParams();
  const projectId = search.get('projectId') ?? '';
  const query = materialsQuery(projectId || undefined);
  const reading = useQuery({ ...query, enabled: !localOnly, placeholderData: keepPreviousData });
  const [tab, setTab] = useState<Tab>('drums');
  const [rezizCount, setRezizCount] = useState<number>();
  // Created here, since the input in both forms must survive a change of the tab.
  const newDrum = useNewDrum(query);
  const newReceipt = useNewReceipt(query, user);

  const stock = reading.data;
  if (!stock) return <QueryState query={reading} />;

  const project = stock.cassettes.usageByProject.find((usage) => usage.projectId === projectId);
  const toggleRezizCount = (count: number | undefined) =>
    setRezizCount((shown) => (shown === count ? undefined : count));

  function leaveProject() {
    const next = new URLSearchParams(search);
    next.delete('projectId');
    setSearch(next, { replace: true, preventScrollReset: true });
  }

  return (
    <>
      <PageHeader
        title={t('materials.title')}
        description={t('materials.subtitle')}
        actions={
          project && (
            <button type="button" className="stock-project" onClick={leaveProject}>
              {t('materials.projectFilterBadge', { name: project.projectName })} ×
            </button>
          )
        }
      />
      <QueryState query={reading} />
      <StockFigures
        stock={stock}
        chosenCount={tab === 'drums' ? rezizCount : undefined}
        onChoose={(count) => {
          setTab('drums');
          if (tab === 'drums') toggleRezizCount(count);
          else setRezizCount(count);
        }}
      />
      <FilterTabs<Tab>
        label={t('materials.title')}
        items={[
          { value: 'drums', label: t('materials.tabs.drums') },
          { value: 'cassettes', label: t('materials.tabs.cassettes') },
        ]}
        value={tab}
        onChange={setTab}
      />
      {tab === 'drums' ? (
        <DrumStockPart
          stock={stock}
          query={query}
          isAdmin={user.role === 'ADMIN'}
          rezizCount={rezizCount}
          onRezizCount={toggleRezizCount}
          newDrum={newDrum}
        />
      ) : (
        <CassetteStockPart
          cassettes={stock.cassettes}
          query={query}
          isAdmin={user.role === 'ADMIN'}
          projectId={projectId}
          newReceipt={newReceipt}
        />
      )}
    </>
  );
}
