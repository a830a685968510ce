import type { MuffeDetail } from '../../core/contracts/muffe.ts';
import { nameCableText } from '../../core/display/markCable.ts';
import { nameObject } from '../../core/display/nameObject.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { HouseDropPanel } from '../../editing/HouseDropPanel.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

interface Props {
  readonly muffe: MuffeDetail;
  readonly page: number;
  readonly onPage: (page: number) => void;
}

/** The directions of a house distribution: nothing is recorded there. */
export function HouseDirections({ muffe, page, onPage }: Props) {
  const { t } = useTexts();
  const works = useMuffeWorks(muffe, page);
  return (
    <HouseDropPanel note={muffe.schacht.note}>
      <PagedList query={works} page={page} onPage={onPage} empty={null}>
        {(rows) => (
          <>
            <h3>{t('ui339.categories.cables')}</h3>
            <ul className="rows">
              {rows.map(({ id, connection, target, physicalCable }) => (
                <li key={id}>
                  {nameCableText(physicalCable?.cableDesignation || connection.lineIdentifier)} ·{' '}
                  {nameObject({ ...target, kind: target.type })}
                  {physicalCable?.rezizCount && ` · ${physicalCable.rezizCount} Fs`}
                </li>
              ))}
            </ul>
          </>
        )}
      </PagedList>
    </HouseDropPanel>
  );
}
