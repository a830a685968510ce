import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { Light } from './followLight.ts';

/** What comes next stays in sight below them. */
const MOST_NAMES = 6;

/** Says who gets no light by a plan, before it is so. It keeps nobody from planning it that way. */
export function UnlitPoints({ unlitPoints }: Pick<Light, 'unlitPoints'>) {
  const { t } = useTexts();
  if (unlitPoints.length === 0) return null;

  const names = unlitPoints.map(({ endpoint, tubes, keptAt }) => {
    const place = cleanLabel([endpoint.label, endpoint.address].filter(Boolean).join(' · '), '');
    const dark = tubes && nameTube(tubes.numbers.join(', '), tubes.cable);
    const reason =
      keptAt && `(${t('planningFlow.keptAt', { place: cleanLabel(keptAt.label, keptAt.address) })})`;
    return [[place, dark].filter(Boolean).join(' · '), reason].filter(Boolean).join(' ');
  });
  const items = [...new Set(names)].toSorted(naturalCompare).map((name) => <li key={name}>{name}</li>);
  const further = items.slice(MOST_NAMES);
  return (
    <div role="status" className="work-warning">
      <b>{t('planningFlow.unlit')}</b>
      <ul>{items.slice(0, MOST_NAMES)}</ul>
      {further.length > 0 && (
        <details className="fold">
          <summary>{t('projectImport.spliceMap.showMore', { count: further.length })}</summary>
          <ul>{further}</ul>
        </details>
      )}
    </div>
  );
}
