import { memo, type ReactNode } from 'react';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { CableRow } from './CableRow.tsx';
import { EvsRow } from './EvsRow.tsx';
import { findRows, type PreviewIndex } from './indexPreview.ts';
import { KvzRow } from './KvzRow.tsx';
import { MuffeRow } from './MuffeRow.tsx';

export interface ListView {
  readonly tab: 'kvz' | 'muffe' | 'popEvs' | 'cables';
  readonly search: string;
  /** `DIRECT` for cabinets fed straight from the POP, `MUFFE` for all others, or empty for no filter. */
  readonly kvzFilter: string;
  /** A connection type, or empty for all. */
  readonly cableFilter: string;
}

interface Props {
  readonly view: ListView;
  readonly index: PreviewIndex;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export const PreviewResults = memo(function PreviewResults({ view, index, onShowInPdf }: Props) {
  const { t } = useTexts();
  const { tab, search, kvzFilter, cableFilter } = view;
  const list = Object.values(view).join(' ');
  switch (tab) {
    case 'kvz':
      return (
        <Rows
          list={list}
          rows={findRows(
            index.kvzs,
            search,
            ({ isDirectFromPop }) => !kvzFilter || isDirectFromPop === (kvzFilter === 'DIRECT'),
          )}
          hasPdf={onShowInPdf !== undefined}
          render={(kvz) => <KvzRow key={kvz.key} kvz={kvz} onShowInPdf={onShowInPdf} />}
        />
      );
    case 'muffe':
      return (
        <Rows
          list={list}
          rows={findRows(index.muffes, search)}
          render={(muffe) => <MuffeRow key={muffe.key} muffe={muffe} />}
        />
      );
    case 'popEvs':
      return (
        <Rows
          list={list}
          rows={findRows(index.evsUnits, search)}
          render={(evs) => <EvsRow key={evs.key} evs={evs} />}
        />
      );
    case 'cables':
      return (
        <>
          <p className="soft">{t('projectImport.preview.designLengthHint')}</p>
          <Rows
            list={list}
            rows={findRows(
              index.cables,
              search,
              ({ connectionType }) => !cableFilter || connectionType === cableFilter,
            )}
            hasPdf={onShowInPdf !== undefined}
            render={(cable) => <CableRow key={cable.key} cable={cable} onShowInPdf={onShowInPdf} />}
          />
        </>
      );
  }
});

interface RowsProps<Row> {
  /** Identifies the kind of rows with their search and filters. A new list starts with its first rows again. */
  readonly list: string;
  readonly rows: readonly Row[];
  readonly hasPdf?: boolean;
  readonly render: (row: Row) => ReactNode;
}

function Rows<Row>({ list, rows, hasPdf = false, render }: RowsProps<Row>) {
  const { t } = useTexts();
  const [count, watchEnd] = useInfiniteScroll(list);
  if (rows.length === 0) return <EmptyState title={t('projectImport.preview.emptyList')} />;
  return (
    <>
      <ul className={`panel rows import-rows ${hasPdf ? 'has-pdf' : ''}`}>
        {rows.slice(0, count).map(render)}
      </ul>
      {count < rows.length && <div ref={watchEnd} />}
    </>
  );
}
