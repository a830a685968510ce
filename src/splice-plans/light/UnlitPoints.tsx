import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { naturalCompare } from '../../core/display/naturalCompare.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { Light } from './followLight.ts';
import { type JoinedPoint, joinUnlit } from './joinUnlit.ts';
import type { Endpoint } from './PlanUse.ts';

/** What comes next stays in sight below them. */
const MOST_NAMES = 6;

interface Props extends Pick<Light, 'unlitPoints'>, Partial<Pick<Light, 'lacksPop'>> {
  /** Of the closure or POP that one looks at, which needn't be named. */
  readonly ownerId?: string;
}

/** Says who gets no light by a plan, before it is so. It keeps nobody from planning it that way. */
export function UnlitPoints({ unlitPoints, lacksPop, ownerId }: Props) {
  const { t } = useTexts();
  if (unlitPoints.length === 0 && !lacksPop) return null;

  const namePart = ({ tubes, keptAt }: JoinedPoint['parts'][number]) => {
    const { cable, among = [], numbers } = tubes ?? {};
    const dark = [
      cable && among.length > 1 && nameMentionedCableBesideEnds(cable, among),
      numbers && nameTube(numbers.join(', '), cable),
    ];
    const reason =
      keptAt && keptAt.id !== ownerId && `(${t('planningFlow.keptAt', { place: nameKeeper(keptAt) })})`;
    return [dark.filter(Boolean).join(' · '), reason].filter(Boolean).join(' ');
  };
  const items = joinUnlit(unlitPoints)
    .map(({ endpoint: { id, label, address }, parts }) => {
      const place = cleanLabel([label, address].filter(Boolean).join(' · '), '');
      const isWhole = parts.every(({ tubes }) => !tubes);
      const name = [place, parts.map(namePart).join('; ')].filter(Boolean).join(isWhole ? ' ' : ' · ');
      return { id, name };
    })
    .toSorted((a, b) => naturalCompare(a.name, b.name))
    .map(({ id, name }) => <li key={id}>{name}</li>);
  const further = items.slice(MOST_NAMES);
  return (
    <div role="status" className="work-warning">
      {lacksPop && <p>{t('planningFlow.lacksPop')}</p>}
      {items.length > 0 && (
        <>
          <b>{t('planningFlow.unlit')}</b>
          <ul>{items.slice(0, MOST_NAMES)}</ul>
        </>
      )}
      {further.length > 0 && (
        <details className="fold">
          <summary>{t('projectImport.spliceMap.showMore', { count: further.length })}</summary>
          <ul>{further}</ul>
        </details>
      )}
    </div>
  );
}

/** The closure or POP that keeps something in reserve. */
export function nameKeeper({ label, address }: Endpoint): string {
  return cleanLabel(label, address ?? '');
}
