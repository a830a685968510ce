import { useTexts } from '../../translations/useTexts.ts';
import { type CablePoint, useCablesAt } from './useCablesAt.ts';

interface Props {
  readonly projectId: string;
  /** The points that a new cable is to connect. An id is empty while its point isn't chosen. */
  readonly between: readonly [CablePoint, CablePoint];
}

/** If a cable already connects the two points, explains how crews will tell the new one apart from it. */
export function SecondCableNote({ projectId, between }: Props) {
  const { t } = useTexts();
  const isComplete = between.every(({ id }) => id !== '') && between[0].id !== between[1].id;
  const cables = useCablesAt(projectId, isComplete ? between[0] : undefined);
  const isSecond = cables.some(({ ends }) =>
    between.every((point) => ends.some(({ endpoint }) => endpoint.id === point.id)),
  );
  return isSecond ? <p role="status">{t('reziz.secondCable')}</p> : null;
}
