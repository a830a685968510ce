/*
 * Lists reserves with the buttons to confirm them or convert them to active, and passes the id of
 * the chosen one to the parent. Rows are rendered in portions as the user scrolls. Confirming is
 * offered just for unassigned reserves, converting for every row.
 */
import type { EngineeringReserve } from '../../../core/contracts/engineeringWorkspace.ts';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useInfiniteScroll } from '../../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../../translations/useTexts.ts';

interface Props {
  readonly reserves: readonly EngineeringReserve[];
  readonly canSend: boolean;
  readonly onConfirm: (id: string) => void;
  readonly onConvert: (id: string) => void;
}

export function ReserveList({ reserves, canSend, onConfirm, onConvert }: Props) {
  const { t } = useTexts();
  // This hook has to run before the early return for an empty list, because React needs the same
  // hooks in the same order on each render.
  const [count, end] = useInfiniteScroll('');
  if (reserves.length === 0) {
    return <p className="soft">{t('projectImport.engineering.editors.noReservesInCategory')}</p>;
  }
  // The marker at the end exists only while rows are left to show. A reserve's own note takes the
  // place of its review status.
  return (
    <>
      <ul className="rows import-reserves">
        {reserves.slice(0, count).map((reserve) => (
          <li key={reserve.id}>
            <div className="grow">
              <b>{reserve.objectLabel}</b> · {describeTube(reserve)}
              <small>
                {reserve.note ||
                  t(
                    `projectImport.engineering.status.${reserve.reviewStatus === 'CONFIRMED' ? 'confirmed' : 'reviewRequired'}`,
                  )}
              </small>
            </div>
            <div className="actions">
              {reserve.scope === 'UNASSIGNED' && (
                <RunButton disabled={!canSend} onClick={() => onConfirm(reserve.id)}>
                  {t('projectImport.engineering.actions.confirmReserve')}
                </RunButton>
              )}
              <RunButton disabled={!canSend} onClick={() => onConvert(reserve.id)}>
                {t('projectImport.engineering.actions.convertToActive')}
              </RunButton>
            </div>
          </li>
        ))}
      </ul>
      {reserves.length > count && <span ref={end} />}
    </>
  );
}

/**
 * Tube 3 of cable "K1" gives "K1 · Bd 3", followed by " → KVz 201" if there is such a label. A
 * missing tube number shows as a dash, and an empty label adds nothing.
 */
export function describeTube({ cableLabel, tubeNumber, kvzLabel }: EngineeringReserve): string {
  return `${cableLabel} · Bd ${tubeNumber ?? '—'}${kvzLabel && ` → ${kvzLabel}`}`;
}
