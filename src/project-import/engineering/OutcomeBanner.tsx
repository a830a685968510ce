import { CircleCheck, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly success: string;
  readonly failure: string | undefined;
  readonly onClose: () => void;
  /** Buttons with which the user continues after a success. */
  readonly children?: ReactNode;
}

/**
 * Shows the result of the last change. It sticks to the edge of the screen, so that it is visible anywhere in the
 * list.
 */
export function OutcomeBanner({ success, failure, onClose, children }: Props) {
  const { t } = useTexts();
  const close = (
    <IconButton icon={X} label={t('projectImport.engineering.actions.close')} onPress={onClose} />
  );
  return (
    <div className="import-review-outcome">
      <div role="status">
        {success && !failure && (
          <p className="import-outcome-done">
            <CircleCheck size={20} aria-hidden />
            <span>{success}</span>
            {children}
            {close}
          </p>
        )}
      </div>
      {failure && (
        <div role="alert">
          <span>{failure}</span>
          {close}
        </div>
      )}
    </div>
  );
}
