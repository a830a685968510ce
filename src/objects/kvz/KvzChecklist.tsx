import { useQuery } from '@tanstack/react-query';
import type { KvzChecklistItem, KvzDetail } from '../../core/contracts/kvz.ts';
import { listKvzItems } from '../../core/display/listKvzItems.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useOpenLines } from '../../core/ui/useOpenLines.ts';
import { cableDrumsQuery } from '../../editing/cables/cableDrumsQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzCableLength } from './KvzCableLength.tsx';
import { KvzCableMarkers } from './KvzCableMarkers.tsx';
import { KvzChecklistRow } from './KvzChecklistRow.tsx';
import { KvzTick } from './KvzTick.tsx';
import { useKvzCables } from './useKvzCables.ts';
import type { KvzTicks } from './useKvzTicks.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly ticks: KvzTicks;
}

/** The open checklist items of a cabinet, the data of its cables, and a folded list of the completed items. */
export function KvzChecklist({ kvz, ticks }: Props) {
  const { t } = useTexts();
  const place = { projectId: kvz.projectId, kvzId: kvz.id };
  const cables = useKvzCables(place, 1);
  const drums = useQuery(cableDrumsQuery());
  const items = listKvzItems(kvz);
  const { isOpen, hold } = useOpenLines(items, kvz.id);
  const open = items.filter(isOpen);
  const done = items.filter((item) => !isOpen(item));

  const drawRows = (rows: readonly KvzChecklistItem[]) => (
    <ul className="rows">
      {rows.map((item) => (
        <KvzChecklistRow key={item.id} kvz={kvz} item={item} ticks={ticks} onChange={() => hold(item.id)} />
      ))}
    </ul>
  );
  return (
    <div className="section-content">
      <section className="panel">
        <h2>{t('installationChecklist')}</h2>
        {open.length > 0 ? drawRows(open) : <p className="soft">{t('remaining.noRemaining')}</p>}
      </section>
      {/* Loaded together, so that no button moves when the cables arrive. */}
      {!cables.isFetched || !drums.isFetched ? (
        <LoadingIndicator />
      ) : (
        <>
          <section className="panel">
            <h2>{t('cableData')}</h2>
            <KvzCableMarkers {...place}>
              <KvzCableLength kvz={kvz} />
            </KvzCableMarkers>
            <KvzTick ticks={ticks} what="label" label={t('cableLabelInstalled')} />
          </section>
          {done.length > 0 && (
            <CollapsibleSection title={t('remaining.completed')}>{drawRows(done)}</CollapsibleSection>
          )}
        </>
      )}
    </div>
  );
}
