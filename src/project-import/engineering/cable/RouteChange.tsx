import type { EngineeringCable, EngineeringWorkspace } from '../../../core/contracts/engineeringWorkspace.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { type CableForm, findEndpoint, type RouteSide, routeTypeOf } from './cableForm.ts';

interface Props {
  readonly cable: EngineeringCable;
  readonly form: CableForm;
  readonly workspace: EngineeringWorkspace;
}

/** Shows what the cable's tubes are used for, and its route before and after the change. */
export function RouteChange({ cable, form, workspace }: Props) {
  const { t } = useTexts();
  const { fromLabel, toLabel, bdAssignments } = cable;
  const nameEnd = (side: RouteSide) => {
    if (form.newSide !== side) return findEndpoint(form, side, workspace)?.label ?? '—';
    return form.newNumber.trim() || (side === 'FROM' ? form.fromType : form.toType);
  };
  return (
    <>
      {bdAssignments.length > 0 && (
        <section>
          <h4>{t('projectImport.engineering.editors.bdAssignmentsTitle')}</h4>
          <ul className="import-tubes">
            {bdAssignments.map(({ bd, hkBd, targetKvzLabel, reviewStatus }, at) => {
              const isConfirmed = reviewStatus === 'CONFIRMED';
              return (
                // biome-ignore lint/suspicious/noArrayIndexKey: a faulty source can name a tube twice
                <li key={at} className={isConfirmed ? 'badge' : 'badge pending'}>
                  Bd {bd}
                  {hkBd !== null && ` ← HK-Bd ${hkBd}`}
                  {targetKvzLabel && ` → ${targetKvzLabel}`}
                  {!isConfirmed && ' ⚠'}
                </li>
              );
            })}
          </ul>
        </section>
      )}
      <p>
        {t('projectImport.engineering.fields.routeBefore')}:{' '}
        <b>
          {fromLabel || '—'} → {toLabel || '—'}
        </b>
        <br />
        {t('projectImport.engineering.fields.routeAfter')}:{' '}
        <b>
          {nameEnd('FROM')} → {nameEnd('TO')} ({routeTypeOf(form)})
        </b>
      </p>
    </>
  );
}
