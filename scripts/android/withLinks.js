const { withMainActivity } = require('expo/config-plugins');

// The JavaScript asks for the link of the activity's intent when it starts. The system keeps the first one there for as
// long as the app stands among the recent ones: it would open again at each later start, and a new link would be lost
// whenever the system had ended the app in the background.
const BEGIN = 'class MainActivity : ReactActivity() {';
const NEW_LINK = `
  override fun onNewIntent(intent: android.content.Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`;
const CREATION = 'super.onCreate(null)';
const FORGET_OPENED = `val isReturn = (intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0
    if (isReturn || savedInstanceState != null) intent.data = null
    `;

module.exports = (config) =>
  withMainActivity(config, (android) => {
    const source = android.modResults.contents;
    for (const place of [BEGIN, CREATION]) {
      if (!source.includes(place)) throw new Error(`MainActivity has no "${place}" to mend its links at`);
    }
    android.modResults.contents = source.replace(BEGIN, BEGIN + NEW_LINK).replace(CREATION, FORGET_OPENED + CREATION);
    return android;
  });
