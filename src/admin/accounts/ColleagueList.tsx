import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ColleaguePage } from '../../core/contracts/accounts.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function ColleagueList() {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const [page, setPage] = useState(1);
  const colleagues = useQuery({
    ...readQuery(queryKeys.colleagues(page), apiPath`/company/employees?page=${page}`, ColleaguePage),
    enabled: !localOnly,
    placeholderData: keepPreviousData,
  });
  return (
    <section className="panel">
      <h2>{t('companyAccounts.colleaguesTitle')}</h2>
      <p className="soft">{t('companyAccounts.colleaguesIntro')}</p>
      <PagedList query={colleagues} page={page} onPage={setPage} empty={<p>{t('noUsers')}</p>}>
        {(rows) => (
          <ul className="rows">
            {rows.map(({ name, role }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: colleagues have no ids, and names can repeat
              <li key={`${index} ${name}`}>
                <span className="grow">
                  <b>{name}</b>
                  <br />
                  <small>{t(role === 'ADMIN' ? 'admin' : 'employee')}</small>
                </span>
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </section>
  );
}
