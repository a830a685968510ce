import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { HouseDropPanel } from '../../editing/HouseDropPanel.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameDirectionCable } from './nameDirection.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

/**
 * The directions of a house distribution: a closure from which cables lead into houses. They are read-only, since
 * no work is recorded for them.
 */
export function HouseDirections({ muffe }: { readonly muffe: MuffeDetail }) {
  const { t } = useTexts();
  const [page, setPage] = useListPage();
  const works = useMuffeWorks(muffe, page);
  const cables = useCablesAt(muffe.projectId, { type: 'MUFFE', id: muffe.id });
  return (
    <HouseDropPanel note={muffe.schacht.note}>
      <PagedList query={works} page={page} onPage={setPage} empty={null}>
        {(rows) => (
          <>
            <h3>{t('ui339.categories.cables')}</h3>
            <ul className="rows">
              {rows.map((work) => (
                <li key={work.id}>
                  {nameDirectionCable(work, cables)} ·{' '}
                  {nameObject({ ...work.target, kind: work.target.type })}
                  {work.physicalCable?.rezizCount && ` · ${work.physicalCable.rezizCount} Fs`}
                </li>
              ))}
            </ul>
          </>
        )}
      </PagedList>
    </HouseDropPanel>
  );
}
