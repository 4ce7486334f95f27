import { ScreenToCome } from '@/ui/ScreenToCome';

// not built yet: the page of one talk.
export const VideoScreen = () => <ScreenToCome title="home.tabTitle" testID="VideoScreen" />;
