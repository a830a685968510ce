import { type ComponentProps, useState } from 'react';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { UnlitPoint } from '../light/joinUnlit.ts';
import { UnlitPoints } from '../light/UnlitPoints.tsx';

interface Props extends Omit<ComponentProps<'button'>, 'onClick' | 'type'> {
  /** The houses whose tubes are among those to be spliced. */
  readonly houses: readonly UnlitPoint[] | undefined;
  readonly onTake: () => void;
}

/** Puts chosen tubes to use. Where that takes the light from a house, it asks first. */
export function TakeButton({ houses = [], onTake, ...attributes }: Props) {
  const { t } = useTexts();
  const [isAsking, setIsAsking] = useState(false);
  return (
    <>
      <button
        {...attributes}
        type="button"
        className="primary"
        onClick={() => (houses.length > 0 ? setIsAsking(true) : onTake())}
      />
      {isAsking && (
        <ConfirmDialog
          title={t('planningFlow.takeHouse')}
          onCancel={() => setIsAsking(false)}
          onConfirm={() => {
            setIsAsking(false);
            onTake();
          }}
        >
          <UnlitPoints unlitPoints={houses} />
        </ConfirmDialog>
      )}
    </>
  );
}
