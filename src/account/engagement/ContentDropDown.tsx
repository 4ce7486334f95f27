import type { VideoRecord } from '@/data/queries/videos';
import type { ListName } from '@/ui/VideoList/filters';

export interface ContentDropDownProps {
  readonly video?: VideoRecord | null;
  readonly listName?: ListName;
  readonly isSwipeable?: boolean;
  /** Opens or closes the swipe card that the menu stands on. */
  readonly setIsOpenSwipeable?: (next: (isOpen: boolean) => boolean) => void;
  readonly engagementSourceContext?: string;
}

// not built yet: the menu of a talk card. Until then there is no button.
export function ContentDropDown(_props: ContentDropDownProps) {
  return null;
}
