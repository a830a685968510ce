import type { WorkObjectKind } from '../../core/contracts/work.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Buttons that scroll to the sections of a closure's or POP's long page. */
export function JumpBar({ kind }: { readonly kind: Exclude<WorkObjectKind, 'Kvz'> }) {
  const { t } = useTexts();
  const targets = [
    { id: 'field-installation', label: t('fieldPlan.installation') },
    { id: 'field-splices', label: t(kind === 'Pop' ? 'fieldPlan.evs' : 'fieldPlan.directions') },
    ...(kind === 'Muffe' ? [{ id: 'field-cables', label: t('ui339.categories.cables') }] : []),
  ];
  return (
    <nav className="actions">
      {targets.map(({ id, label }) => (
        <button key={id} type="button" onClick={() => document.getElementById(id)?.scrollIntoView()}>
          {label}
        </button>
      ))}
    </nav>
  );
}
