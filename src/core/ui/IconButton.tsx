import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { RunButton } from './RunButton.tsx';

interface Props {
  readonly icon?: LucideIcon;
  /** Read out, and shown under the pointer. */
  readonly label: string;
  readonly disabled?: boolean;
  readonly isRunning?: boolean;
  readonly isPressed?: boolean;
  /** Whether what it opens is open. */
  readonly isExpanded?: boolean;
  readonly onPress: () => void;
  /** In place of an icon. */
  readonly children?: ReactNode;
}

/** A button of a toolbar that shows only a sign. */
export function IconButton(props: Props) {
  const { icon: Icon, label, disabled, isRunning, isPressed, isExpanded, onPress, children } = props;
  return (
    <RunButton
      className="icon"
      title={label}
      aria-label={label}
      aria-pressed={isPressed}
      aria-expanded={isExpanded}
      disabled={disabled}
      isRunning={isRunning}
      onClick={onPress}
    >
      {Icon && <Icon size={22} aria-hidden />}
      {children}
    </RunButton>
  );
}
