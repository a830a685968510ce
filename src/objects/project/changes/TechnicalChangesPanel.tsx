import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { cutPage, PagedList } from '../../../core/ui/PagedList.tsx';
import { RecordLinks } from '../../../core/ui/RecordLinks.tsx';
import { useProjectCables } from '../../../editing/cables/useProjectCables.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { ChangeDetail } from './ChangeDetail.tsx';
import './changes.css';
import { technicalChangesQuery } from '../../../splice-plans/technicalChangeQueries.ts';
import { changeAddress } from './changeAddress.ts';
import { nameChangedCable } from './nameChangedCable.ts';

/** The technical changes of a project's network. Each is applied or cancelled as a whole. */
export function TechnicalChangesPanel({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [parameters] = useSearchParams();
  const [page, setPage] = useState(1);
  const chosenId = parameters.get('change') ?? '';
  const query = useQuery(technicalChangesQuery(projectId));
  const { data: changes = [] } = query;
  const cables = useProjectCables(projectId, changes.length > 0);
  return (
    <div className="technical-changes">
      <section>
        <h2>{t('stage322.technicalChanges')}</h2>
        <PagedList
          query={{ ...query, data: query.data && cutPage(changes, page) }}
          page={page}
          onPage={setPage}
        >
          {(rows) => (
            <RecordLinks
              items={rows.map((change) => ({
                id: change.id,
                to: changeAddress(projectId, change.id),
                title: nameChangedCable(change, changes, cables),
                description: t(`stage322.changeStates.${change.state}`),
                isCurrent: change.id === chosenId,
              }))}
            />
          )}
        </PagedList>
      </section>
      {chosenId && (
        <ChangeDetail key={chosenId} projectId={projectId} changeId={chosenId} changes={changes} />
      )}
    </div>
  );
}
