import { createApp } from 'vue'
import { startPages } from '@/platform/pages'
import App from '@/shell/App.vue'
import { startApp } from '@/shell/launch'
import { createStore } from '@/state'
import '@/styles/base.css'

const { pinia, store } = createStore()
startPages()
createApp(App).use(pinia).mount('#app')
void startApp(store)
